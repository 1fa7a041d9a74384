/*
 * Checks that a style fetched from an address cites just as the bundled one does, and that a style
 * which takes too long is given up. Both tests prepare the same text, with citations in a heading,
 * in a sentence and in brackets beside an ordinary footnote.
 */
import { expect, test, vi } from 'vitest'
import { plainText } from '../tree/plain-text'
import { prepareDocument } from '../tree/prepare-document'
import { bundledCslStyle } from './bundled-styles'
import { CITING_LIMIT_MS } from './cite-in-worker'

const REFERENCES = ['One', 'Two'].map((title) => ({
  id: title,
  title,
  author: [{ family: 'Smith', given: 'Ann' }],
  issued: { 'date-parts': [[2020]] },
}))

const TEXT = '# As @One says\n\nOwn[^1] [@Two, p. 4] and [@One; @Two] @Two [5]\n\n[^1]: Own'

const prepare = async (style: string, load?: string) => {
  const options = { references: REFERENCES, mayLoadStyle: () => true, cslFetcher: async () => load }
  // The settings are left out, as the csl line differs between the runs that are compared.
  const { settings: _, ...tree } = await prepareDocument(
    `---\ncsl: ${style}\nreferences-title: Works\n---\n${TEXT}`,
    options,
  )
  return tree
}

const ADDRESS = 'https://styles.example/own.csl'

test.for(['apa', 'ieee', 'chicago-notes-bibliography'])('a style from somewhere cites as %s would', async (id) => {
  const style = bundledCslStyle(id)
  // The line break makes the text unequal to the bundled style without changing its meaning.
  const { bibliography, notices, ...tree } = await prepare(ADDRESS, `${style}\n`)
  expect(bibliography).toHaveLength(2)
  expect({ bibliography, notices, ...tree }).toEqual(await prepare(id))
})

test('a small style that never ends leaves the page free, and APA is used', async () => {
  // Each macro calls the next one twice, so m0 reaches m60 in 2 to the power of 60 ways, from only
  // 61 macros.
  const macros = Array.from({ length: 60 }, (_, at) => {
    const next = `<text macro="m${at + 1}"/>`
    return `<macro name="m${at}"><group>${next}${next}</group></macro>`
  })
  const endless = `<style class="in-text" version="1.0"><info><id>x</id></info>${macros.join('')}
    <macro name="m60"><text variable="title"/></macro><citation><layout><text macro="m0"/></layout></citation></style>`
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  try {
    const waits = vi.spyOn(globalThis, 'setTimeout')
    const prepared = prepare(ADDRESS, endless)
    // The clock may move only after the limit has been set, or no timer would be waiting and the
    // test would hang.
    await expect.poll(() => waits.mock.calls.map(([, ms]) => ms)).toContain(CITING_LIMIT_MS)
    vi.advanceTimersByTime(CITING_LIMIT_MS)
    const { sections, notices } = await prepared
    const heading = sections[0]?.blocks[0]
    expect(heading?.type === 'heading' && plainText(heading.children)).toBe('As Smith (2020a) says')
    expect(notices.map(({ message }) => message)).toEqual([
      `The citation style "${ADDRESS}" could not be loaded, so APA is used.`,
    ])
  } finally {
    vi.useRealTimers()
  }
})
