import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { parseEmail, parseSocial, parseUrl } from './addresses'
import { parsePhone, splitPhoneExtension } from './phone'

const PARSERS = { parseEmail, parseUrl, parseSocial, parsePhone, splitPhoneExtension }

const SHORT = 100_000
const LONG = 1_000_000

/** Each makes some pattern begin again and again, if one can. */
const HOSTILE = ['/', '.', 'a.', 'a@', ' ', '1 ', '+', '-', ',1', 'a@.', '𝟏', 'https://a.b/'].flatMap((part) => [
  (length: number) => part.repeat(length / part.length),
  (length: number) => `https://a.b/${part.repeat(length / part.length)} x`,
  (length: number) => `a@b${part.repeat(length / part.length)} `,
])

benchmark('Hostile texts of a megabyte', async (row) => {
  for (const [name, parse] of Object.entries(PARSERS)) {
    const time = (length: number) => {
      const texts = HOSTILE.map((write) => write(length))
      return timeOf(() => texts.forEach((text) => void parse(text)), 5)
    }
    await time(SHORT)
    const short = await time(SHORT)
    row(`${name}: time for ten times the text`, ratio(await time(LONG), short), 'about 10× at most')
  }
})
