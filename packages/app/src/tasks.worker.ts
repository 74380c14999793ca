/*
 * Joins the tasks of the viewer, the documents and the tools with two of the assistant's, and
 * serves them together.
 */
import { serveTasks } from "@paperlon/platform";
import { viewerTasks } from "@paperlon/viewer/tasks";
import { writeResult } from "./assistant/result/write-result.ts";
import { readPages } from "./assistant/service/read-pages.ts";
import { documentTasks } from "./documents/store/tasks.ts";
import { toolTasks } from "./tools/tasks.ts";

// Where two tables share a name, the later one wins.
void serveTasks({ ...viewerTasks, ...documentTasks, ...toolTasks, readPages, writeResult });
