/** What stands for the standard fonts on the screen. */
export const fontFamilies = {
  helvetica: "Helvetica, Arial, sans-serif",
  courier: "Courier, 'Courier New', monospace",
  timesRoman: "Times, 'Times New Roman', serif",
};
