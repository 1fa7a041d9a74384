import type { Element, ElementContent, RootContent } from 'hast'
import { toJsxRuntime } from 'hast-util-to-jsx-runtime'
import { type ComponentType, memo } from 'react'
import { Fragment, jsx, jsxs } from 'react/jsx-runtime'
import type { MarkdownComponents } from './element-components'

const NOTES_LABEL = 'footnote-label'

type Props = Record<string, unknown>
type Draw = typeof jsx

/** Elements whose words may go on with others, such as bold ones. */
const GROWING = new Set(['p', 'li', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'th', 'td', 'dt', 'dd'])

const tagOf = (type: unknown, { node }: Props) =>
  typeof type === 'string' ? type : (node as Element | undefined)?.tagName

/**
 * All answers in a page give the heading of their notes the same id. But what `aria-describedby` names must be a single
 * element of the page.
 */
function withOwnLabel(props: Props, labelId: string): Props {
  if (props.id === NOTES_LABEL) return { ...props, id: labelId }
  return props['aria-describedby'] === NOTES_LABEL ? { ...props, 'aria-describedby': labelId } : props
}

/**
 * React keeps a text as a node of its own only where it stands in a list. Else it would be replaced, and the reader's
 * selection with it, as soon as another element follows.
 */
function withTextInList(type: unknown, props: Props): Props {
  const isGrowingText = typeof props.children === 'string' && GROWING.has(tagOf(type, props) ?? '')
  return isGrowingText ? { ...props, children: [props.children] } : props
}

const drawnBy =
  (draw: Draw, labelId: string): Draw =>
  (type, props, key) =>
    draw(type, withTextInList(type, withOwnLabel(props as Props, labelId)), key)

interface DrawnElementProps {
  node: Element
  components: MarkdownComponents
  notesLabelId: string
}

/** One block of a text. While the text goes on, those above stay the same nodes, and so aren't drawn again. */
export const DrawnElement: ComponentType<DrawnElementProps> = memo(({ node, components, notesLabelId }) =>
  toJsxRuntime(node, {
    Fragment,
    jsx: drawnBy(jsx, notesLabelId),
    jsxs: drawnBy(jsxs, notesLabelId),
    components,
    ignoreInvalidStyle: true,
    passNode: true,
  }),
)

const isNotes = (node: ElementContent | RootContent) =>
  node.type === 'element' && node.tagName === 'section' && node.properties.dataFootnotes !== undefined

/** The notes stay last while blocks come before them. */
export const keyOf = (node: RootContent, index: number): string => (isNotes(node) ? 'notes' : String(index))
