import { valueMarkdown } from '@quendal/content-ir/readable/kind-value-markdown'
import { isRecord } from '@quendal/kit/unknown-value'
import type { ValueProps } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { BasicMarkdownContent } from '@quendal/rich-content/chat-markdown/basic-markdown-content'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { useMemo } from 'react'

const isTableKind = (kind: unknown) => typeof kind === 'string' && kind.startsWith('table:')

/** The kind of a table's record is the table's id, which would stand above the fields as their heading. */
function withoutTableKinds(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutTableKinds)
  if (!isRecord(value)) return value
  return Object.fromEntries(
    Object.entries(value).flatMap(([key, member]) =>
      key === KIND_KEY && isTableKind(member) ? [] : [[key, withoutTableKinds(member)]],
    ),
  )
}

/** What a value without a view of its own says: its fields, each with its name. */
export function FieldsView({ value, data, kind, children }: ValueProps) {
  const shown = value ?? data
  const text = useMemo(() => {
    const named = isRecord(shown) && kind && !shown[KIND_KEY] ? { [KIND_KEY]: kind, ...shown } : shown
    return valueMarkdown(withoutTableKinds(named))
  }, [shown, kind])
  if (shown === undefined) return children
  return (
    <div data-value-fields="" className="min-w-0">
      {/* The text is drawn as it is written: a value that it holds would come back here for ever. */}
      <BasicMarkdownContent content={text} imagePolicy="other" showCopyButton={false} showSource />
    </div>
  )
}
