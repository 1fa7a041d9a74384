import { elementNode, type MarkdownNode, sourceOf, textNode } from '../markdown-tree'
import { ABBREVIATION_LOOK, BG_COLORS, classesOf, FG_COLORS, KEY_LOOK, MARK_LOOK, MARKED_LOOK } from './looks'

/** `:span[late]{color=red bg=yellow}`, `:mark`, `:kbd`, `:abbr`, `:sup` and `:sub`. */
export function textDirective(directive: MarkdownNode, source: string): MarkdownNode {
  const name = directive.name?.toLowerCase() ?? ''
  const children = directive.children ?? []
  const { color, fg, bg, background, title } = directive.attributes ?? {}
  const textColor = color ?? fg
  const backColor = bg ?? background
  const element = (className: readonly string[], further = {}) =>
    elementNode(
      'orvekInline',
      name,
      { ...(className.length > 0 && { className: [...className] }), ...further },
      children,
    )

  if (children.length === 0) return textNode(sourceOf(directive, source) ?? `:${name}`)
  switch (name) {
    case 'span': {
      const classes = [...classesOf(FG_COLORS, textColor), ...classesOf(BG_COLORS, backColor)]
      if (classes.length === 0) return element([])
      return element([...classes, ...(backColor ? MARKED_LOOK : [])], { dataColor: textColor ?? backColor })
    }
    case 'mark': {
      const classes = classesOf(BG_COLORS, backColor ?? textColor)
      return element(classes.length === 0 ? MARK_LOOK : [...classes, ...MARKED_LOOK, 'text-inherit'])
    }
    case 'kbd':
      return element(KEY_LOOK)
    case 'abbr':
      return element(ABBREVIATION_LOOK, title ? { title } : {})
    case 'sup':
    case 'sub':
      return element([])
    default:
      return textNode(sourceOf(directive, source) ?? `:${name}`)
  }
}
