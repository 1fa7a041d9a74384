import { escapeHtml } from '@quendal/kit/escape-html'
import type { Root } from 'hast'
import { type Schema, sanitize } from 'hast-util-sanitize'
import { parseHtml, writeHtml } from './html-text'
import { MATH_SVG_SCHEMA, MATHML_SCHEMA } from './math-schemas'
import { BASE_PRINT_SCHEMA, printSchemaWithMath } from './print-schema'
import { sitePass } from './site-pass'
import { SITE_SCHEMA } from './site-schema'

function cleanTree(html: string, schema: Schema): Root {
  const safe = sanitize(parseHtml(html), schema)
  const tree: Root = safe.type === 'root' ? safe : { type: 'root', children: [safe] }
  if (schema === SITE_SCHEMA) sitePass(tree)
  return tree
}

/** The text alone, as the last resort. */
const withoutTags = (html: string) => escapeHtml(html.replaceAll(/<[^<>]*>/g, ''))

/**
 * The HTML without everything that the schema doesn't name. It throws for no text. The last step may still change the
 * clean tree, and answers for what it adds.
 */
export function sanitizeHtml(
  html: string | null | undefined,
  schema: Schema = BASE_PRINT_SCHEMA,
  lastStep?: (tree: Root) => void,
): string {
  if (!html) return ''
  try {
    const tree = cleanTree(html, schema)
    lastStep?.(tree)
    return writeHtml(tree)
  } catch (failure) {
    // Thousands of elements inside each other fill the stack. Whoever prints such a text still gets its words.
    if (failure instanceof RangeError) return withoutTags(html)
    throw failure
  }
}

const WITH_MATH = printSchemaWithMath()

/** HTML for paper and for the clipboard. Of styles only these exact ones stay. The last step is that of `sanitizeHtml`. */
export const sanitizePrintHtml = (
  html: string | null | undefined,
  styles: readonly string[] = [],
  lastStep?: (tree: Root) => void,
): string => sanitizeHtml(html, styles.length === 0 ? WITH_MATH : printSchemaWithMath(styles), lastStep)

export const sanitizeMathML = (markup: string): string => sanitizeHtml(markup, MATHML_SCHEMA)
export const sanitizeMathSvg = (markup: string): string => sanitizeHtml(markup, MATH_SVG_SCHEMA)
