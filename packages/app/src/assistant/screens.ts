/*
 * Maps the route names of the assistant to the components that show them. The keys have to match
 * the names that screens push, such as "SelectPageRoute" and "AIDetailRoute".
 */
import { FeedbackScreen } from "./feedback/feedback-screen.tsx";
import { AIGuideScreen } from "./guide/ai-guide-screen.tsx";
import { AIDetailScreen } from "./request/ai-detail-screen.tsx";
import { AIFilePickerScreen, SelectPageScreen } from "./request/select-page-screen.tsx";
import { AIResultScreen } from "./result/ai-result-screen.tsx";

export const assistantScreens = {
  AIGuideRoute: AIGuideScreen,
  AIFilePickerRoute: AIFilePickerScreen,
  SelectPageRoute: SelectPageScreen,
  AIDetailRoute: AIDetailScreen,
  AIResultRoute: AIResultScreen,
  FeedbackRoute: FeedbackScreen,
};
