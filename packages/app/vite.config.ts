import { defineConfig } from "vite";

// Whoever starts the application has no use for a report on a slow build.
const rolldownOptions = { checks: { bundlerTimings: false } };

export default defineConfig(({ command }) => {
  // Tests have an environment of their own, but what they build is what people use.
  if (command === "build") process.env.NODE_ENV = "production";
  return {
    build: {
      target: "es2023",
      // The page comes from this machine, where one large file is as quick as many.
      chunkSizeWarningLimit: 10_000,
      rolldownOptions,
    },
    worker: { rolldownOptions },
  };
});
