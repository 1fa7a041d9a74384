/*
 * These tests feed small source texts, held in memory, through `readModule` and `unreachedExports`
 * and compare the reports that come back. `said` does the wiring: it parses each text, resolves
 * specifiers by name alone and starts from `main`. The table varies how one export is used, and
 * the last two tests add `isSaidElsewhere` and `kept`.
 */
import { expect, test } from 'vitest'
import { readModule } from './source-module'
import { type Question, unreachedExports } from './unreached'

type Files = Readonly<Record<string, string>>

/** What is said of files that lie side by side. `main` is the entry. */
function said(files: Files, { kept = [], isSaidElsewhere = () => false }: Partial<Question> = {}): string[] {
  const modules = new Map(Object.entries(files).map(([name, text]) => [name, readModule(`${name}.ts`, text)]))
  // Files are known by their bare name, so './part' and './part.ts' both have to come out as
  // 'part'.
  const sources = {
    moduleOf: (file: string) => modules.get(file),
    fileOf: (_from: string, specifier: string) => specifier.replace(/^\.\/|\.ts$/g, ''),
  }
  return unreachedExports({ sources, files: Object.keys(files), entries: ['main'], kept, isSaidElsewhere })
}

/**
 * It ends with a line break, so that a case can append a further statement.
 */
const A = 'export const a = 1\n'
/**
 * The full stop after `a` matters: a report that also named `b` would begin with "part: a, b." and
 * not match.
 */
const DEAD = /^part: a\. No entry of the application reaches this/
const INSIDE = /^part: a\. Only this file uses it/

// A case without an outcome expects no report at all. DEAD means that not even the declaration is
// reached, INSIDE that the declaration is reached but the export is not.
test.for<[how: string, files: Files, outcome?: RegExp]>([
  ['is imported', { main: "import { a } from './part'\na()", part: A }],
  ['is imported and not used', { main: "import { a } from './part'", part: A }, DEAD],
  ['is only called the same as a member', { main: "import { a } from './part'\nb.a()", part: A }, DEAD],
  ['is spread', { main: "import { a } from './part'\nf(...a)", part: A }],
  ['is imported as a type', { main: "import type { a } from './part'\nlet b: a", part: 'export interface a {}' }],
  ['is the default', { main: "import b from './part'\nb()", part: 'export default function a() {}' }],
  ['is handed on', { main: "import { b } from './index'\nb()", index: "export { a as b } from './part'", part: A }],
  ['is handed on with all', { main: "import { a } from './index'\na()", index: "export * from './part'", part: A }],
  ['is handed on to nobody', { main: '', index: "export { a } from './part'", part: A }, DEAD],
  ['is taken from a lazy import', { main: "(await import('./part')).a()", part: A }],
  ['is left in a lazy import', { main: "(await import('./part')).b()", part: `${A}export const b = 1` }, DEAD],
  ['is unpacked from a lazy import', { main: "const { a } = await import('./part')", part: A }],
  ['lies in a part that loads as a whole', { main: "lazy(() => import('./part'))", part: A }],
  ['lies in a worker', { main: "new Worker(new URL('./part.ts', import.meta.url))", part: A }],
  ['is used by what runs when its file loads', { main: "import './part'", part: `${A}start(a)` }, INSIDE],
  ['is used by a neighbour', { main: "import { b } from './part'\nb()", part: `${A}export const b = () => a` }, INSIDE],
  ['is used by a neighbour that nobody uses', { main: "import './part'", part: `${A}const b = () => a` }, DEAD],
  ['holds without an import', { main: '', part: "export interface a {}\ndeclare module 'x' { let b: a }" }, INSIDE],
])('an export that %s', ([, files, outcome]) => {
  // The list must hold exactly one report, so a second one for another file fails the case too.
  expect(said(files)).toEqual(outcome ? [expect.stringMatching(outcome)] : [])
})

test('an export that only its file needs stays one for a test, and one that nobody needs does not', () => {
  // `main` reaches `b`, whose text names `a`, so `a` is needed inside its file only. Nothing names
  // `c`.
  const files = { main: "import { b } from './part'\nb()", part: `${A}export const b = () => a\nexport const c = 1` }
  expect(said(files, { isSaidElsewhere: () => true })).toEqual([expect.stringMatching(/^part: c\. No entry/)])
})

test('what is kept keeps what it uses, and leaves the list once an entry reaches it', () => {
  // `b` is reached from `main`, while nothing imports `part` until `feature` is added.
  const files = { main: "import { b } from './used'\nb()", used: 'export const b = 1', part: A }
  // A default export is kept under the name of its declaration, here `Feature`. Keeping it also
  // makes its import of `a` count.
  const feature = { ...files, feature: "import { a } from './part'\nexport default function Feature() { a() }" }
  expect(said(feature, { kept: ['Feature'] })).toEqual([])
  // `b` is reached without the list and no file exports `gone`, so both are reported, in the order
  // of `kept`.
  expect(said(feature, { kept: ['Feature', 'b', 'gone'] })).toEqual(
    ['b', 'gone'].map((name) => expect.stringContaining(`names ${name}, which is reached by now, or gone`)),
  )
})
