/** The kinds of documents, in the order of their tabs. */
export const tabBarTypes = ["all", "pdf", "word", "excel", "ppt"] as const;

export type TabBarType = (typeof tabBarTypes)[number];
