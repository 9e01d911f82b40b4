/*
 * Lints the project with the recommended JavaScript and TypeScript rules, adding a local layering
 * rule and the React hooks rule. The project's own object comes last because a later entry
 * overrides an earlier one.
 */
import js from "@eslint/js";
import globals from "globals";
import reactHooks from "eslint-plugin-react-hooks";
import ts from "typescript-eslint";
import layers from "./tools/lint/layers.js";

/**
 * The ignores stand in an object of their own: beside other keys they would limit only that
 * object.
 */
export default ts.config(
  { ignores: ["dist", "data", ".cache", "node_modules", "sounds/packages", "content"] },
  js.configs.recommended,
  ...ts.configs.recommended,
  {
    languageOptions: { globals: { ...globals.browser, ...globals.node } },
    plugins: { layers, "react-hooks": reactHooks },
    rules: {
      "layers/arrows": "error",
      "react-hooks/rules-of-hooks": "error",
      eqeqeq: ["error", "always", { null: "ignore" }],
      "no-constant-condition": ["error", { checkLoops: false }],
      "@typescript-eslint/no-unused-vars": ["error", { argsIgnorePattern: "^_", varsIgnorePattern: "^_" }],
      "@typescript-eslint/no-explicit-any": "off",
      "@typescript-eslint/no-this-alias": "off",
      "@typescript-eslint/no-non-null-assertion": "off",
    },
  },
);
