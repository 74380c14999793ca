const flavors = ["dev", "prod"] as const;

type Flavor = (typeof flavors)[number];

const appFlavor: Flavor = flavors.find((name) => name === import.meta.env.MODE) ?? "prod";

/** The flavour that this build has: that of its mode, else the one for everybody. */
export const F = {
  appFlavor,
  title: "Paperlon",
  /** Only test advertisements come into a page with private documents. */
  hasAdvertisements: appFlavor === "dev",
};
