import type { LabelKind, LabelledPart } from '../document-numbering'
import { elementNode, joinTexts, type MarkdownNode, rewriteChildren, textNode } from '../markdown-tree'
import { crossReference } from './cross-references'
import { documentFootnoteReference } from './document-footnotes'
import { ESCAPE_MARK } from './escape-marks'
import { MARK_LOOK } from './looks'
import { wikiLink } from './wiki-links'

interface InlineContext {
  readonly labels: ReadonlyMap<string, LabelledPart>
  /** The notes that the text itself defines, in lower case. */
  readonly footnotes: ReadonlySet<string>
  /** Those of the whole document. */
  readonly documentFootnotes?: ReadonlyMap<string, number>
  /** All of them unless given. */
  readonly rules?: readonly InlineRule[]
}

interface InlineRule {
  /** It reads the text from the construct's first character on. */
  readonly pattern: RegExp
  /** Nothing leaves the construct as it is written. */
  build(match: RegExpExecArray, context: InlineContext): MarkdownNode | undefined
}

/** The longest text that a mark closes. Without a limit each opener would look to the paragraph's end for its closer. */
const REACH = 500

const marked = (type: string, hName: string, text: string, context: InlineContext, className?: readonly string[]) =>
  elementNode(
    type,
    hName,
    className ? { className: [...className] } : {},
    inlineRules(text, context) ?? [textNode(text)],
  )

/** `==marked==`, `^raised^` and `~lowered~` words. */
export const MARK_RULES: readonly InlineRule[] = [
  {
    pattern: new RegExp(
      `(?<![=\\\\${ESCAPE_MARK}])==(?![\\s=])([^\\n]{0,${REACH}}?[^\\s=\\\\${ESCAPE_MARK}])==(?!=)`,
      'g',
    ),
    build: ([, text = ''], context) => marked('orvekMark', 'mark', text, context, MARK_LOOK),
  },
  {
    pattern: new RegExp(`(?<![\\\\^${ESCAPE_MARK}])\\^([^\\s^]{1,${REACH}})\\^`, 'g'),
    build: ([, text = ''], context) => marked('orvekSup', 'sup', text, context),
  },
  {
    pattern: new RegExp(`(?<![\\\\~${ESCAPE_MARK}])~([^\\s~]{1,${REACH}})~(?!~)`, 'g'),
    build: ([, text = ''], context) => marked('orvekSub', 'sub', text, context),
  },
]

/** The first one wins where two begin at the same place. */
const INLINE_RULES: readonly InlineRule[] = [
  {
    pattern: new RegExp(`(?<!${ESCAPE_MARK})(!?)(?<!${ESCAPE_MARK})\\[\\[([^[\\]\\n]+?)\\]\\]`, 'g'),
    build: ([, bang, inner = '']) => wikiLink(inner, bang === '!'),
  },
  {
    pattern: new RegExp(
      `(?<![\\p{L}\\p{N}_@${ESCAPE_MARK}])@((fig|tbl|eq|sec):[\\p{L}\\p{N}_.-]*[\\p{L}\\p{N}_])`,
      'gu',
    ),
    build: ([, label = '', kind], { labels }) => crossReference(label, kind as LabelKind, labels, 'at'),
  },
  {
    pattern: new RegExp(`(?<!${ESCAPE_MARK})\\\\(eq)?ref\\{([^{}\\s]+)\\}`, 'g'),
    build: ([, eq, label = ''], { labels }) =>
      crossReference(label, eq ? 'eq' : undefined, labels, eq ? 'eqref' : 'ref'),
  },
  ...MARK_RULES,
  {
    pattern: /\[\^([^\]\s]+)\](?!:)/g,
    build([, id = ''], { footnotes, documentFootnotes }) {
      const isElsewhere = !footnotes.has(id.toLowerCase()) && documentFootnotes?.has(id.toLowerCase())
      return isElsewhere ? documentFootnoteReference(id) : undefined
    },
  },
]

/** Each rule's next match. A rule looks on only once its last match lies behind. */
class NextMatches {
  readonly #text: string
  readonly #rules: readonly InlineRule[]
  readonly #matches: (RegExpExecArray | null | undefined)[]

  constructor(text: string, rules: readonly InlineRule[]) {
    this.#text = text
    this.#rules = rules
    this.#matches = rules.map(() => undefined)
  }

  /** The rule whose construct begins first, with its match. */
  from(place: number): { rule: InlineRule; match: RegExpExecArray } | undefined {
    let first: { rule: InlineRule; match: RegExpExecArray } | undefined
    for (const [index, rule] of this.#rules.entries()) {
      let match = this.#matches[index]
      if (match === undefined || (match && match.index < place)) {
        rule.pattern.lastIndex = place
        match = rule.pattern.exec(this.#text)
        this.#matches[index] = match
      }
      if (match && (!first || match.index < first.match.index)) first = { rule, match }
    }
    return first
  }
}

/** What a text becomes by the rules; nothing when none of them builds anything. */
function inlineRules(text: string, context: InlineContext): MarkdownNode[] | undefined {
  if (!/[[=^~@\\]/.test(text)) return undefined
  const nodes: MarkdownNode[] = []
  const matches = new NextMatches(text, context.rules ?? INLINE_RULES)
  let copied = 0
  let place = 0
  for (let next = matches.from(place); next; next = matches.from(place)) {
    const { rule, match } = next
    const node = rule.build(match, context)
    if (!node) {
      place = match.index + 1
      continue
    }
    nodes.push(textNode(text.slice(copied, match.index)), node)
    copied = match.index + match[0].length
    place = copied
  }
  if (nodes.length === 0) return undefined
  return joinTexts(
    [...nodes, textNode(text.slice(copied))].filter(({ type, value }) => type !== 'text' || value !== ''),
  )
}

const NOT_ENTERED = new Set(['link', 'linkReference', 'orvekMark', 'orvekSup', 'orvekSub'])
const NOT_ENTERED_ELEMENTS = new Set([
  'orvek-wikilink',
  'orvek-embed',
  'orvek-xref',
  'orvek-mention',
  'a',
  'kbd',
  'code',
  'orvek-csv',
])

export const applyInlineRules = (tree: MarkdownNode, context: InlineContext): void =>
  rewriteChildren(
    tree,
    ({ type, value = '' }) => (type === 'text' ? inlineRules(value, context) : undefined),
    ({ type, data }) => !NOT_ENTERED.has(type) && !NOT_ENTERED_ELEMENTS.has(data?.hName ?? ''),
  )
