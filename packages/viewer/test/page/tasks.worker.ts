/*
 * Serves the viewer's tasks along with two that write lines.
 */
import { serveTasks } from "@paperlon/platform";
import { viewerTasks } from "@paperlon/viewer/tasks";
import { drawLines, writeLines } from "./write-lines.ts";

void serveTasks({ ...viewerTasks, writeLines, drawLines });
