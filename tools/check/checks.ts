import { finished } from '../command'

const CHECKS = {
  'format and lint': ['biome', 'ci', '--error-on-warnings', '--colors=off'],
  'types of everything together': ['tsc', '-p', '.'],
  'types of the desktop process, without a DOM': ['tsc', '-p', 'tools/compiler/desktop.json'],
  'types of the pages, without Node': ['tsc', '-p', 'tools/compiler/pages.json'],
  'types of the window process': ['tsc', '-p', 'tools/compiler/host.json'],
  'who may import whom': ['tools/run', 'tools/check/import-rules.ts'],
  'what nobody reaches': ['tools/run', 'tools/check/reach/index.ts'],
  'generated files': ['tools/run', 'tools/generate/index.ts', '--check'],
}

/** Runs all checks side by side, prints how each ended, and answers how many failed. */
export async function runChecks(): Promise<number> {
  const passed = await Promise.all(
    Object.entries(CHECKS).map(async ([name, command]) => {
      const { ok, output } = await finished(command)
      console.log(ok ? `ok      ${name}` : `FAILED  ${name}\n${output}`)
      return ok
    }),
  )
  return passed.filter((ok) => !ok).length
}
