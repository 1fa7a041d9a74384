import { HOSTILE_RUNS } from '@quendal/rich-content/testing/hostile-runs'
import { KIND_READERS } from '@quendal/rich-content/testing/kind-readers'
import { KIND_RUNS } from '@quendal/rich-content/testing/kind-runs'
import { HUNT, SCRAPS, textsOf } from '@quendal/rich-content/testing/scraps'
import { workOf } from '@quendal/rich-content/testing/work-of'
import * as fc from 'fast-check'
import { expect, test, vi } from 'vitest'

vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.spyOn(console, 'error').mockImplementation(() => {})

const ANSWER = `Here is the **plan** for \`week 1\`, as asked:

{"__kind":"plan","title":"Week 1","tasks":[{"__kind":"task","title":"Read"}],"data":{"hours":[1,2,3]},"x":null}

\`\`\`json
{"__kind": "note", "title": "Ask \\"Ada\\""}
\`\`\`

It leaves <b>two</b> days free. See {"__kind":"note","title":"B"} and [the list](https://example.org).

`
const SHORTEST = 3000
/** Here a text reaches the deepest level that a value may nest to, so that depth no longer adds to the work. */
const SHORTEST_OF_ENVELOPES = 12_000
/** What may follow the runs. Many readers are slow only when they find something in the end. */
const ENDS = ['!x', '{"__kind":"a","b":1, x']

test.for(Object.entries(KIND_READERS))('twice the text takes at most 2.2 times the work: %s', ([what, read]) => {
  const shortest = what.includes('envelope') ? SHORTEST_OF_ENVELOPES : SHORTEST
  const steep: string[] = []
  for (const run of [ANSWER, ...HOSTILE_RUNS, ...KIND_RUNS]) {
    for (const end of ENDS) {
      // Even, so that the quotes of both texts pair alike: a string left open ends some readers early.
      const repeats = 2 * Math.ceil(shortest / run.length / 2)
      const once = workOf(() => read(run.repeat(repeats) + end))
      const twice = workOf(() => read(run.repeat(2 * repeats) + end))
      if (twice > 2.2 * once) steep.push(`${JSON.stringify(run)} and ${end}: ${(twice / once).toFixed(1)}`)
    }
  }
  expect(steep).toEqual([])
})

const deep = (opener: string, closer: string) => {
  const levels = opener === '[' ? 100_000 : 20_000
  return opener.repeat(levels) + PLAN + closer.repeat(levels)
}
const PLAN = '{"__kind":"plan","title":"a"}'

test.for([
  ['half an emoji', '{"__kind":"\ud83d","a":"\ude00'],
  ['a character that ends texts elsewhere', `\0{"__kind\0":"a"} {"__kind":"\0"}`],
  ['a megabyte on one line', `${'a '.repeat(500_000)}${PLAN}`],
  ['open lists', deep('[', '')],
  ['lists in lists', deep('[', ']')],
  ['open objects', deep('{"__kind":"plan","data":', '')],
  ['objects in objects', deep('{"a":', '}')],
  ['kinds in kinds', deep('{"__kind":"note","lead":', '}')],
] as const)('any text gets an answer: %s', ([, text]) => {
  for (const read of Object.values(KIND_READERS)) expect(() => read(text)).not.toThrow()
})

test('any mixture of scraps gets an answer', async () => {
  const texts = textsOf([...SCRAPS, ...KIND_RUNS, ...HOSTILE_RUNS])
  await fc.assert(
    fc.property(texts, (text) => {
      for (const read of Object.values(KIND_READERS)) read(text)
    }),
    HUNT,
  )
})
