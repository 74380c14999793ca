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
  const compiler = new API({ cwd: root });
  for (const { program, checker } of compiler.createSnapshot({ openProjects }).getProjects()) {
    for (const name of program.getSourceFileNames()) {
      const file = program.getSourceFile(name);
      const visit = (node: Node): void => {
        if (isNonNullExpression(node)) {
          const type = checker.getTypeAtLocation(node.expression);
          const isIdle = checker.getNonNullableType(type) === type;
          if (isIdle) found.push(`${relative(root, name)}: ${node.getText(file)}`);
        }
        node.forEachChild(visit);
      };
      if (file && !file.isDeclarationFile) visit(file);
    }
  }
  compiler.close();
  return found;
}
