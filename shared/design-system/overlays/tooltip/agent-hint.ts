import { isText } from '@quendal/design-system/children'
import { collapseWhitespace } from '@quendal/design-system/tip-placement/title-texts'
import { Fragment, isValidElement, type ReactNode } from 'react'

const DEEPEST = 20
const INLINE_TAGS = new Set(['a', 'abbr', 'b', 'code', 'em', 'i', 'mark', 's', 'small', 'strong', 'sub', 'sup', 'u'])

/** Nothing when a component is among it: half of a sentence would mislead. */
function flattenHintText(node: ReactNode, depth: number): string | undefined {
  if (depth > DEEPEST) return undefined
  if (node == null || typeof node === 'boolean') return ''
  if (isText(node)) return String(node)
  if (Array.isArray(node)) {
    const texts = node.map((item) => flattenHintText(item, depth + 1))
    return texts.includes(undefined) ? undefined : texts.join('')
  }
  if (!isValidElement<{ children?: ReactNode }>(node)) return undefined
  const { type, props } = node
  if (typeof type !== 'string' && type !== Fragment) return undefined
  const text = flattenHintText(props.children, depth + 1)
  return text === undefined || typeof type !== 'string' || INLINE_TAGS.has(type) ? text : ` ${text} `
}

/** What a tooltip says, for tools that tell an agent about the page: the hint, else the content's text. */
export function agentHintText(content: ReactNode, hint?: string | false): string | undefined {
  if (hint === false) return undefined
  return collapseWhitespace((typeof hint === 'string' ? hint : flattenHintText(content, 0)) ?? '') || undefined
}

export const agentHintAttributes = (hint: string | undefined) =>
  hint ? { 'data-agent-hint': hint, 'data-agent-hint-own': '' } : {}
