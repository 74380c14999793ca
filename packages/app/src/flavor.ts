const flavors = ["dev", "prod"] as const;

type Flavor = (typeof flavors)[number];

/** The flavour that this build has: that of its mode, else the one for everybody. */
export const F = {
  appFlavor: flavors.find((name) => name === import.meta.env.MODE) ?? ("prod" as Flavor),
  title: "Paperlon",
};
