/** One code fence, which some models don't close. One around HTML may have others in it. */
const fenced = /^([^`]*\n)?```\w*\n(<.*>|[^`]*)(?:\n```(\n[^`]*)?)?$/s;

/**
 * Takes an answer out of the code fence that some models put it in, and from the words around that. What
 * tells it from a manual with code in it is the form that was asked for: only an answer has it, and only
 * in the fence.
 */
export function unwrap(answer: string, form: RegExp, text = ""): string {
  const [, before = "", inside = answer, after = ""] = fenced.exec(answer) ?? [];
  const around = `${before}${after}`.trim();
  const isFrame = around
    ? form.test(inside) && !form.test(`${around}\n${text}`)
    : !text.trimStart().startsWith("```");
  return isFrame ? inside.trim() : answer;
}
