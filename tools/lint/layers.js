import path from "node:path";

/**
 * Holds the import arrows of the project: screens → models → platform → types.
 * A file belongs to the layer its path names; each layer lists the layers it may import.
 */
const root = path.resolve(import.meta.dirname, "../..");

const mayImport = {
  types: ["types"],
  platform: ["types", "platform", "lib"],
  "platform-ui": ["types", "platform", "platform-ui", "lib"],
  lib: ["types", "platform", "lib"],
  models: ["types", "platform", "lib", "models"],
  screens: ["types", "platform", "platform-ui", "lib", "models", "screens"],
  server: ["types", "lib", "models", "server"],
  tools: null,
};

/** React stands in .tsx files alone; models must load without it. */
const uiLayers = new Set(["platform-ui", "screens", "tools"]);

function layerOf(file) {
  const relative = path.relative(root, file).split(path.sep).join("/");
  const [top, second, third] = relative.split("/");
  if (/\.test\.tsx?$/.test(relative)) return "tools";
  switch (top) {
    case "types":
      return "types";
    case "platform":
      return relative.endsWith(".tsx") ? "platform-ui" : "platform";
    case "imports":
      if (second === "lib" || second === "utilities") return "lib";
      if (second === "testing") return "tools";
      return second === "ui" || third === "ui" || relative.includes("/ui/") ? "screens" : "models";
    case "client":
      return "screens";
    case "server":
      return "server";
    default:
      return "tools";
  }
}

function resolveImport(from, request) {
  const target = path.resolve(path.dirname(from), request);
  // A folder or extensionless request: only .tsx matters for the layer, and only under platform/.
  return target;
}

const arrows = {
  meta: { type: "problem", schema: [] },
  create(context) {
    const file = context.filename;
    const layer = layerOf(file);
    const allowed = mayImport[layer];
    const check = (node, request) => {
      if (typeof request !== "string") return;
      if (!request.startsWith(".")) {
        if (/^react(-dom)?(\/|$)/.test(request) && !uiLayers.has(layer))
          context.report({ node, message: `React belongs in screens and .tsx files, not in "${layer}".` });
        return;
      }
      if (!allowed) return;
      const target = layerOf(resolveImport(file, request));
      // Extensionless imports cannot tell platform from platform-ui; React's own rule above covers that.
      if (target === "platform" && allowed.includes("platform")) return;
      if (!allowed.includes(target))
        context.report({ node, message: `"${layer}" must not import "${target}" (${request}).` });
    };
    return {
      ImportDeclaration: (node) => node.importKind !== "type" && check(node, node.source.value),
      ExportNamedDeclaration: (node) =>
        node.source && node.exportKind !== "type" && check(node, node.source.value),
      ExportAllDeclaration: (node) => node.exportKind !== "type" && check(node, node.source.value),
      ImportExpression: (node) => check(node, node.source.value),
    };
  },
};

export default { rules: { arrows } };
