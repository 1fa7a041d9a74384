/*
 * Makes an island of double braces that close on the same line and within reach, and otherwise
 * steps over the opening pair alone.
 */
import { isTemplateComment } from '../../template-variables'
import type { InlineDetector } from '../paragraph'
import { island } from '../scanner'

const REACH = 200
const SIMPLE = /^\{\{([A-Za-z_][\w.]*)\}\}$/

/** `{{name}}`, and whatever else a template puts between two pairs of braces. */
export const variable: InlineDetector = ({ text }, at, { to }) => {
  if (!text.startsWith('{{', at)) return undefined
  const isComment = isTemplateComment(text.slice(at, at + 3))
  const reached = text.slice(at, Math.min(at + REACH + 2, to))
  const close = isComment ? -1 : reached.indexOf('}}', 2)
  if (close === -1 || reached.lastIndexOf('\n', close) !== -1) return { to: at + 2 }
  const end = at + close + 2
  // `{{user.name}}` gives the name `user.name`, while `{{ name }}` with its spaces doesn't fit and
  // counts as a template.
  const name = SIMPLE.exec(text.slice(at, end))?.[1]
  return { island: island('variable', at, end, name === undefined ? { template: true } : { name }) }
}
