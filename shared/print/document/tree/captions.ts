/*
 * Recognises paragraphs that are a picture or name a table, and makes their captions. Both kinds
 * are numbered by their place in the state's list for that kind, so figures and tables count
 * apart. Asking whether a paragraph is a table caption changes nothing, but figureOf and
 * tableCaption add to the state, and a second call for the same paragraph would number it twice.
 */
import type { Paragraph, PhrasingContent, RootContent } from 'mdast'
import { takeAttributes } from './attribute-block'
import type { CaptionRecord, DocumentInline, FigureBlock } from './document-tree'
import { convertInlines, convertWords, withWrittenMath } from './inlines'
import type { Draft, ParseState } from './parse-state'

const WORDS = { fig: 'Figure', tbl: 'Table' } as const

/** Numbers a figure or table. */
function captionFor(
  kind: CaptionRecord['kind'],
  id: string | undefined,
  children: readonly DocumentInline[],
  { captions }: ParseState,
): CaptionRecord {
  // This is the state's own list, so the push below moves the count on: after two figures the next
  // is `Figure 3`.
  const known = captions[kind]
  const number = known.length + 1
  const caption: Draft<CaptionRecord> = { kind, ...(id && { id }), number, label: `${WORDS[kind]} ${number}`, children }
  known.push(caption)
  return caption
}

/**
 * `{#fig:pier width=50%}` gives `pier`. Other attributes may follow the id, but not precede it.
 */
const FIGURE_ID = /^\{#fig:([\w-]+)(?:\s[^{}]*)?\}$/

interface Picture {
  readonly url: string
  readonly alt: string
  /** Whether its description stands below it. A title alone is for those who don't see the picture. */
  readonly isNamed: boolean
}

function pictureIn(node: PhrasingContent | undefined, state: ParseState): Picture | undefined {
  if (node?.type !== 'image' && node?.type !== 'imageReference') return undefined
  const isNamed = Boolean(node.alt?.trim())
  if (node.type === 'image')
    return { url: withWrittenMath(node.url, state), alt: node.alt || node.title || '', isNamed }
  const definition = state.definitions.get(node.identifier)
  // Without a definition there is no picture, and the paragraph is converted as words.
  return definition && { url: definition.url, alt: node.alt || '', isNamed }
}

/** The paragraph's picture, when it holds nothing else. */
export function figureOf({ children }: Paragraph, state: ParseState): FigureBlock | undefined {
  const filled = children.filter(
    (child) => child.type !== 'break' && (child.type !== 'text' || child.value.trim() !== ''),
  )
  const [first, second] = filled
  if (filled.length > 2) return undefined
  const id = second?.type === 'text' ? FIGURE_ID.exec(second.value.trim())?.[1] : undefined
  // Anything beside the picture other than its id makes this an ordinary paragraph.
  const picture = second && id === undefined ? undefined : pictureIn(first, state)
  if (!picture) return undefined
  const { url, alt, isNamed } = picture
  // A picture with only a title gets neither caption nor number, unless it has an id.
  const hasCaption = isNamed || id !== undefined
  return {
    type: 'figure',
    url,
    alt: withWrittenMath(alt, state),
    ...(hasCaption && { caption: captionFor('fig', id, convertWords(alt, state), state) }),
  }
}

const TABLE_CAPTION = /^Table:\s+/

/** Whether the paragraph names the table beside it. */
export function isTableCaption(node: RootContent | undefined): node is Paragraph {
  const first = node?.type === 'paragraph' ? node.children[0] : undefined
  return first?.type === 'text' && TABLE_CAPTION.test(first.value)
}

export function tableCaption({ children }: Paragraph, state: ParseState): CaptionRecord {
  const [first, ...others] = convertInlines(children, state)
  const words = first?.type === 'text' ? [{ ...first, value: first.value.replace(TABLE_CAPTION, '') }] : []
  const { id, children: caption } = takeAttributes([...words.filter(({ value }) => value !== ''), ...others])
  // `{#tbl:levels}` is kept as `levels`, the form in which references look it up.
  return captionFor('tbl', id?.replace(/^tbl:/, ''), caption, state)
}
