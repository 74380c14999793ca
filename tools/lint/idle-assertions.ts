import { readFileSync } from "node:fs";
import { join, relative } from "node:path";
import { isNonNullExpression, type Node } from "typescript/ast";
import { API } from "typescript/sync";

/** Where a "!" in a project's sources follows what can be neither null nor undefined. */
export function findIdleAssertions(root: string): string[] {
  const solution = JSON.parse(readFileSync(join(root, "tsconfig.json"), "utf8"));
  const openProjects: string[] = solution.references.map(({ path }: { path: string }) =>
    join(root, path, "tsconfig.json"),
  );
  const found: string[] = [];
  // Projects see the sources of those that they use: each file is read once.
  const seen = new Set<string>();
  const compiler = new API({ cwd: root });
  for (const { program, checker } of compiler.createSnapshot({ openProjects }).getProjects()) {
    for (const name of program.getSourceFileNames()) {
      if (seen.has(name) || /\.d\.[cm]?ts$/.test(name)) continue;
      seen.add(name);
      const file = program.getSourceFile(name);
      const visit = (node: Node): void => {
        if (isNonNullExpression(node)) {
          const type = checker.getTypeAtLocation(node.expression);
          const isIdle = checker.getNonNullableType(type) === type;
          if (isIdle) found.push(`${relative(root, name)}: ${node.getText(file)}`);
        }
        node.forEachChild(visit);
      };
      if (file) visit(file);
    }
  }
  compiler.close();
  return found;
}
