/*
 * Checks the path from a stored thing to its style sheet: which texts are taken, which key they
 * give, and how a look-up falls back from reading to compiling. Answers outlive a single test,
 * since they are kept by key for the whole page.
 */
import { expect, test, vi } from 'vitest'
import { contentKeyOf, readOrEnsureStoredCss, STORED_CODE_OF_KIND, type StoredCssSource } from '.'

test('the code of each kind of stored thing', () => {
  const { applet, kindComponent, toolUi } = STORED_CODE_OF_KIND
  // The names are sorted before joining, so the order of the object's keys does not matter. The
  // empty `a` is left out and adds no marker.
  expect(applet({ c: 'y', b: 'x', a: '' }, 'c')).toEqual(['x\n/*orvek-stored-code-part*/\ny', 'c'])
  expect(kindComponent({ component_source: 'x' })).toEqual(['x', null])
  // An empty text stays empty while an absent one becomes null, so the two give different keys.
  expect(toolUi({ utility_code: 'x', inline_code: '' })).toEqual(['', null, 'x', null, null])
})

test('the key is the digest of the code as JSON', async () => {
  // printf '["x",null]' | sha256sum
  expect(await contentKeyOf(['x', null])).toBe('4ac8fed3583c2c52252e99de98bfb5a75f0249c9eb73316c02fbed05d3ce192e')
})

const ROW = { classes: ['p-2'] }
const fails = (message: string) => async () => {
  throw new Error(message)
}
const nothing = async () => null

test.for<[what: string, source: StoredCssSource, answer: typeof ROW | null, missed: string[]]>([
  ['a kept sheet', { read: async () => ROW, ensure: fails('unasked') }, ROW, []],
  ['a sheet made now', { read: nothing, ensure: async () => ROW }, ROW, []],
  ['a failed read, made up for', { read: fails('a'), ensure: async () => ROW }, ROW, []],
  ['no sheet at all', { read: nothing, ensure: nothing }, null, []],
  ['a failed read', { read: fails('a'), ensure: nothing }, null, ['a']],
  ['a failed compile', { read: nothing, ensure: fails('b') }, null, ['b']],
  ['two failures', { read: fails('a'), ensure: fails('b') }, null, ['read: a; ensure: b']],
])('%s', async ([what, source, answer, missed]) => {
  const told: string[] = []
  const onMiss = (_key: string, { message }: Error) => void told.push(message)
  // The name of the case serves as its code, which gives each case a key of its own; with a shared
  // one, later cases would get the first answer.
  expect(await readOrEnsureStoredCss([what], { ...source, onMiss })).toBe(answer)
  expect(told).toEqual(missed)
})

test('everybody who asks for one code shares its one look-up', async () => {
  const source = { read: vi.fn(async () => ROW), ensure: nothing }
  const ask = () => readOrEnsureStoredCss(['shared'], source)
  expect(await Promise.all([ask(), ask()])).toEqual([ROW, ROW])
  // Asked again after the others have settled, it still finds the kept promise, so there is no
  // second read.
  await ask()
  expect(source.read).toHaveBeenCalledTimes(1)
})
