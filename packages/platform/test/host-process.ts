// Serves the folders that the options on the command line name, until it is killed.
import { startHost } from "@paperlon/platform/host";

const { address } = await startHost(JSON.parse(process.argv[2]));
console.log(address);
