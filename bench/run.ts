import { readdirSync } from "node:fs";

interface Benchmark {
  name: string;
  run(): Promise<void>;
}

// Named on the command line, only those run: npm run bench -- chart
const wanted = process.argv.slice(2);
const files = readdirSync(import.meta.dirname)
  .filter((file) => file.endsWith(".ts") && file !== "run.ts")
  .filter((file) => wanted.length === 0 || wanted.some((name) => file.includes(name)));

for (const file of files) {
  const benchmark = (await import(`./${file}`)) as Partial<Benchmark>;
  if (!benchmark.run) continue;
  console.log(`\n${benchmark.name ?? file}`);
  await benchmark.run();
}
process.exit(0);
