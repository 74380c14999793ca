import { serveTasks } from "@paperlon/platform";
import { viewerTasks } from "@paperlon/viewer/tasks";

void serveTasks(viewerTasks);
