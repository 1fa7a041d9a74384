import type { Position } from 'unist'
import { elementNode, isBlankText, type MarkdownNode, textNode } from '../markdown-tree'

export type CalloutType =
  'note' | 'tip' | 'important' | 'warning' | 'caution' | 'info' | 'success' | 'question' | 'quote'

interface CalloutLook {
  readonly title: string
  /** Of its frame, and of its title. */
  readonly tone: { readonly frame: string; readonly title: string }
  readonly aliases: readonly string[]
}

export const CALLOUT_TYPES: Readonly<Record<CalloutType, CalloutLook>> = {
  note: {
    title: 'Note',
    tone: { frame: 'border-blue-500/40 bg-blue-500/5', title: 'text-blue-700 dark:text-blue-300' },
    aliases: ['note', 'seealso', 'example'],
  },
  tip: {
    title: 'Tip',
    tone: { frame: 'border-emerald-500/40 bg-emerald-500/5', title: 'text-emerald-700 dark:text-emerald-300' },
    aliases: ['tip', 'hint'],
  },
  important: {
    title: 'Important',
    tone: { frame: 'border-violet-500/40 bg-violet-500/5', title: 'text-violet-700 dark:text-violet-300' },
    aliases: ['important'],
  },
  warning: {
    title: 'Warning',
    tone: { frame: 'border-amber-500/40 bg-amber-500/5', title: 'text-amber-800 dark:text-amber-300' },
    aliases: ['warning', 'warn', 'attention'],
  },
  caution: {
    title: 'Caution',
    tone: { frame: 'border-red-500/40 bg-red-500/5', title: 'text-red-700 dark:text-red-300' },
    aliases: ['caution', 'danger', 'error', 'failure', 'fail', 'missing', 'bug'],
  },
  info: {
    title: 'Info',
    tone: { frame: 'border-sky-500/40 bg-sky-500/5', title: 'text-sky-700 dark:text-sky-300' },
    aliases: ['info', 'abstract', 'summary', 'tldr', 'todo'],
  },
  success: {
    title: 'Success',
    tone: { frame: 'border-green-500/40 bg-green-500/5', title: 'text-green-700 dark:text-green-300' },
    aliases: ['success', 'check', 'done'],
  },
  question: {
    title: 'Question',
    tone: { frame: 'border-indigo-500/40 bg-indigo-500/5', title: 'text-indigo-700 dark:text-indigo-300' },
    aliases: ['question', 'help', 'faq'],
  },
  quote: {
    title: 'Quote',
    tone: { frame: 'border-zinc-500/40 bg-zinc-500/5', title: 'text-zinc-700 dark:text-zinc-300' },
    aliases: ['quote', 'cite'],
  },
}

const TYPE_OF = new Map(
  Object.entries(CALLOUT_TYPES).flatMap(([type, { aliases }]) =>
    aliases.map((alias) => [alias, type as CalloutType] as const),
  ),
)

/** The callout that a name means, in any case; nothing for other names. */
export const calloutTypeOf = (name: string): CalloutType | undefined => TYPE_OF.get(name.toLowerCase())

export type CalloutFold = 'none' | 'open' | 'closed'

interface Callout {
  readonly type: CalloutType
  readonly title: readonly MarkdownNode[]
  readonly fold: CalloutFold
  readonly body: readonly MarkdownNode[]
  readonly position?: Position
  /** Where its type is written, if that takes a place of its own. */
  readonly markerPosition?: Position
}

const icon = (type: string) => elementNode('orvekCalloutIcon', 'orvek-callout-icon', { dataType: type })

export function buildCallout({ type, title, fold, body, position, markerPosition }: Callout): MarkdownNode {
  const look = CALLOUT_TYPES[type]
  const isFoldable = fold !== 'none'
  const words = title.every(isBlankText)
    ? elementNode('orvekCalloutWords', 'span', { dataContentChrome: '' }, [textNode(look.title)])
    : elementNode('orvekCalloutWords', 'span', {}, title)
  const titleRow = elementNode(
    'orvekCalloutTitle',
    isFoldable ? 'summary' : 'div',
    {
      className: ['orvek-callout-title', 'flex', 'items-center', 'gap-2', 'font-medium', ...look.tone.title.split(' ')],
    },
    [{ ...icon(type), position: markerPosition }, words, ...(isFoldable ? [icon('chevron')] : [])],
  )
  const content = elementNode('orvekCalloutBody', 'div', { className: ['orvek-callout-body', 'mt-2'] }, body)
  const className = ['orvek-callout', 'my-4', 'rounded-lg', 'border', 'px-4', 'py-3', ...look.tone.frame.split(' ')]
  const callout = elementNode(
    'orvekCallout',
    isFoldable ? 'details' : 'div',
    {
      className,
      dataCallout: type,
      ...(!isFoldable && { role: 'note' }),
      ...(fold === 'open' && { open: true }),
    },
    body.length > 0 ? [titleRow, content] : [titleRow],
  )
  return position ? { ...callout, position } : callout
}

/** `[!note]` at the beginning of a quote, with a sign for one that folds. */
export const CALLOUT_MARKER = /^\[!([A-Za-z][\w-]*)\]([+-]?)[ \t]*/
const FOLDS: Readonly<Record<string, CalloutFold>> = { '-': 'closed', '+': 'open' }

/** The callout that a quote is when its first line says `[!type]`; nothing for any other quote. */
export function calloutFromQuote(quote: MarkdownNode): MarkdownNode | undefined {
  const [first, ...blocks] = quote.children ?? []
  const [opening, ...further] = first?.type === 'paragraph' ? (first.children ?? []) : []
  const [marker = '', name = '', sign = ''] =
    (opening?.type === 'text' && CALLOUT_MARKER.exec(opening.value ?? '')) || []
  const type = calloutTypeOf(name)
  if (!type || !opening || !first) return undefined

  const line = [{ ...opening, value: opening.value?.slice(marker.length) }, ...further]
  const { before, after } = splitAtLineBreak(line)
  const paragraph = after.every(isBlankText) ? [] : [{ type: 'paragraph', children: after, position: first.position }]
  return buildCallout({
    type,
    title: before.filter((node) => !isBlankText(node)),
    fold: FOLDS[sign] ?? 'none',
    body: [...paragraph, ...blocks],
    position: quote.position,
    markerPosition: opening.position,
  })
}

/** What stands before and after the first line break. */
function splitAtLineBreak(nodes: readonly MarkdownNode[]): { before: MarkdownNode[]; after: MarkdownNode[] } {
  for (const [index, node] of nodes.entries()) {
    const before = nodes.slice(0, index)
    const after = nodes.slice(index + 1)
    if (node.type === 'break') return { before, after }
    const feed = node.type === 'text' ? (node.value?.indexOf('\n') ?? -1) : -1
    if (feed === -1) continue
    const rest = node.value?.slice(feed + 1) ?? ''
    return {
      before: [...before, { ...node, value: node.value?.slice(0, feed) }],
      after: rest === '' ? after : [{ ...node, value: rest }, ...after],
    }
  }
  return { before: [...nodes], after: [] }
}
