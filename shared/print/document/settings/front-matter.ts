/*
 * Cuts a YAML block off the top of a text and reads it as plain data. `splitFrontmatter` finds the
 * block between its rules, asks `holdsSettings` whether it looks like settings, and only then has
 * `readYaml` parse it. A block that fails to parse or isn't a record is still cut off the body,
 * but it gives empty data and adds a notice to the caller's list.
 */
import { messageOf } from '@quendal/kit/message-of'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { isPropertyLine } from '@quendal/rich-content/front-matter/split-front-matter'
import { parseDocument as parseYaml, visit } from 'yaml'
import type { DocumentNotice } from './document-notice'
import { WrittenValue } from './setting-values'

export type SettingsData = Readonly<Record<string, unknown>>

interface SplitText {
  readonly data: SettingsData
  readonly body: string
  /** The settings as they are written; nothing when the text has none. */
  readonly raw?: string
}

/** The values of the block. Numbers keep how they were written, so that a title "1.10" stays one. */
function readYaml(raw: string): unknown {
  const document = parseYaml(raw)
  const [error] = document.errors
  if (error) throw error
  visit(document, {
    Scalar(key, node) {
      const { value, source } = node
      const isWrittenOtherwise = source !== undefined && source !== String(value)
      // The source `1.10` differs from `String(1.1)`, so that number is wrapped together with its
      // writing. `12` reads the same both ways and stays a bare number.
      if (!isWrittenOtherwise || (typeof value !== 'number' && typeof value !== 'boolean')) return
      // A name in a map has to be plain text: a setting named `007` keeps that name, and only
      // values are wrapped.
      node.value = key === 'key' ? source : new WrittenValue(value, source)
    },
  })
  return document.toJS()
}

/** Words between two rules are text: what stands there first is no setting then. */
function holdsSettings(lines: readonly string[]): boolean {
  const filled = lines.filter((line) => /\S/.test(line))
  const comment = /^\s*#+\s*/
  // When the block holds nothing but comments, the first one is tested without its `#`, so `#
  // Title` between two rules stays text.
  const first = filled.find((line) => !comment.test(line)) ?? filled[0]?.replace(comment, '')
  return first === undefined || isPropertyLine(first, 'yaml')
}

/** Cuts the settings off the top of a text. */
export function splitFrontmatter(source: string, notices: DocumentNotice[] = []): SplitText {
  const text = source.replace(/^\ufeff/, '')
  const lines = text.split(/\r?\n/)
  const isOpened = lines[0]?.trimEnd() === '---'
  const end = isOpened ? lines.findIndex((line, index) => index > 0 && /^(?:---|\.\.\.)\s*$/.test(line)) : -1
  const inner = lines.slice(1, end)
  if (end === -1 || !holdsSettings(inner)) return { data: {}, body: text }

  const raw = inner.join('\n')
  const split = { data: {}, body: lines.slice(end + 1).join('\n'), raw }
  if (raw.trim() === '') return split
  try {
    const data = readYaml(raw)
    if (isPlainRecord(data)) return { ...split, data }
    notices.push({
      code: 'frontmatter-invalid',
      message: 'The document settings at the top are not a list of `name: value` settings.',
      remedy: 'Write one setting per line between the --- lines, e.g. `title: Annual report`.',
    })
  } catch (error) {
    notices.push({
      code: 'frontmatter-invalid',
      message: `The document settings at the top could not be read: ${messageOf(error).split('\n', 1)[0]}`,
      remedy: 'Fix the YAML between the two --- lines (every setting is `name: value`, lists use `- item`).',
    })
  }
  return split
}
