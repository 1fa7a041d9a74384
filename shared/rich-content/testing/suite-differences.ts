import type { SuitePreset } from './markdown-suites'

interface Difference {
  readonly reason: string
  readonly examples: readonly string[]
  /** Where it shows in one preset alone. */
  readonly only?: SuitePreset
}

const of = (suite: 'commonmark' | 'gfm', ...numbers: readonly number[]) => numbers.map((number) => `${suite} ${number}`)

/** Every example that comes out otherwise than its suite expects, and why. */
const DIFFERENCES: readonly Difference[] = [
  { reason: '`---` on top of a text opens front matter.', examples: [...of('commonmark', 98), ...of('gfm', 68)] },
  {
    reason: 'A link without an address shows as its words.',
    examples: [...of('commonmark', 200, 485, 486, 487, 567), ...of('gfm', 169, 496, 497, 576)],
  },
  {
    reason: 'Only addresses of the web, of mail and of phones become links.',
    examples: [...of('commonmark', 596, 598, 599, 601), ...of('gfm', 605, 607, 608, 610)],
  },
  {
    reason: 'A bare address becomes a link, as GitHub has it. The suite tests the rules without that.',
    examples: [...of('commonmark', 602, 606, 608, 611, 612), ...of('gfm', 611, 615, 617, 620, 621)],
  },
  {
    reason: 'The parser does not know bare addresses that begin with `mailto:` or `xmpp:`.',
    examples: of('gfm', 633, 634, 635),
  },
  { reason: 'The parser goes by newer rules of where a comment ends.', examples: of('gfm', 649, 650) },
  { reason: 'Tags are taken out by the reader of HTML, which does not run here.', examples: of('gfm', 657) },
  {
    reason: 'Two brackets name a note.',
    examples: [...of('commonmark', 548, 590), ...of('gfm', 557, 599)],
    only: 'chat',
  },
  {
    reason: 'A picture that has a title and stands alone is a figure.',
    examples: [...of('commonmark', 572), ...of('gfm', 581)],
    only: 'chat',
  },
  { reason: 'Single tildes lower their text.', examples: of('gfm', 491), only: 'chat' },
  { reason: 'A product of numbers keeps its stars.', examples: [...of('commonmark', 356), ...of('gfm', 365)] },
]

/** Why the example comes out otherwise; nothing when it should come out as expected. */
export const differenceOf = (example: string, preset: SuitePreset): string | undefined =>
  DIFFERENCES.find(({ examples, only }) => examples.includes(example) && (only === undefined || only === preset))
    ?.reason
