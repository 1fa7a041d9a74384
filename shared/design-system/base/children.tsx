import { Children, isValidElement, type ReactNode } from 'react'

export const isText = (node: unknown): node is string | number => typeof node === 'string' || typeof node === 'number'

/** Whether something was given to draw. The number 0 is something. */
export const isGiven = (node: ReactNode): boolean => node != null && typeof node !== 'boolean' && node !== ''

/** The children as one trimmed text; nothing when an element is among them or no text is. */
export function plainTextOf(children: ReactNode): string | undefined {
  const parts = Children.toArray(children)
  return (parts.every(isText) && parts.join('').trim()) || undefined
}

/** What drawn children say, without their markup but with the words of their pictures and tooltips. */
export function textOf(children: ReactNode): string {
  if (isText(children)) return String(children)
  if (Array.isArray(children)) return children.map(textOf).join('')
  if (!isValidElement<{ children?: ReactNode; alt?: string; title?: string }>(children)) return ''
  const { children: inside, alt, title } = children.props
  return [textOf(inside), alt, title].filter(Boolean).join(' ')
}

/** The children with every run of texts and numbers in one span, which can then be cut with an ellipsis. */
export function joinTextRuns(children: ReactNode, spanProps: { className: string; 'data-slot'?: string }): ReactNode {
  if (isValidElement(children)) return children
  const parts: ReactNode[] = []
  for (const child of Children.toArray(children)) {
    const last = parts.at(-1)
    if (!isText(child)) parts.push(child)
    else if (typeof last === 'string') parts[parts.length - 1] = last + child
    else parts.push(String(child))
  }
  let runs = 0
  return parts.map((part) =>
    // Around a blank run a span would only add a gap.
    typeof part === 'string' && part.trim() ? (
      <span key={`text-${runs++}`} dir="auto" {...spanProps}>
        {part}
      </span>
    ) : (
      part
    ),
  )
}

function hasVisibleText(node: ReactNode): boolean {
  if (isText(node)) return String(node).trim() !== ''
  if (Array.isArray(node)) return node.some(hasVisibleText)
  return isValidElement<{ children?: ReactNode }>(node) && hasVisibleText(node.props.children)
}

/** Whether the children hold an element and no text to see. */
export function isIconOnly(children: ReactNode): boolean {
  return Children.toArray(children).some(isValidElement) && !hasVisibleText(children)
}
