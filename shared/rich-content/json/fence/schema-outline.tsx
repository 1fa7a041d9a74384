/*
 * Draws a schema's flat list of field rows as a tree that folds. No tree is built: the depth of
 * each row and the order of the list tell which rows lie under a folded one. The outline keeps the
 * set of folded pointers and filters the rows by it on each render, while a row only draws itself
 * and reports presses on its toggle.
 */
import { ControlBadge } from '@quendal/design-system/badge'
import { Button } from '@quendal/design-system/control-button'
import { ChevronDownGlyph, ChevronRightGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { useMemo, useState } from 'react'
import { cutText } from '../panes/cut-text'
import type { SchemaFieldRow } from '../schema'
import { JsonIconButton } from '../viewer/bars'

/** The rows that show while these levels are folded. The root never does. */
function unfoldedRows(rows: readonly SchemaFieldRow[], folded: ReadonlySet<string>): SchemaFieldRow[] {
  // The depth of the folded row being skipped under. This needs each parent to stand directly
  // before its descendants. With depths 0, 1, 2, 3, 1 and the first 1 folded, the 2 and 3 are
  // dropped, and the last 1 ends the skipping.
  let foldedAt: number | undefined
  return rows.filter(({ pointer, depth }) => {
    if (foldedAt !== undefined && depth > foldedAt) return false
    // Reached only by rows outside a folded level, so a folded row inside another can't replace
    // the outer depth and let rows through too early.
    foldedAt = folded.has(pointer) ? depth : undefined
    return depth > 0
  })
}

/** The fields of a schema, which fold level by level. */
export function SchemaOutline({ rows }: { rows: readonly SchemaFieldRow[] }) {
  const [folded, setFolded] = useState<ReadonlySet<string>>(new Set())
  // The root is left out because folding it would hide every row, with no row left to unfold it
  // from.
  const parents = useMemo(() => rows.filter(({ depth, hasChildren }) => depth > 0 && hasChildren), [rows])
  // Adds the pointer if it is absent and removes it if present, in a new set, so that React sees a
  // change.
  const toggle = (pointer: string) => setFolded(folded.symmetricDifference(new Set([pointer])))
  return (
    <>
      {parents.length > 0 && (
        <div className="flex justify-end gap-1">
          <Button variant="quiet" onClick={() => setFolded(new Set())}>
            Expand all
          </Button>
          <Button variant="quiet" onClick={() => setFolded(new Set(parents.map(({ pointer }) => pointer)))}>
            Collapse all
          </Button>
        </div>
      )}
      <ul data-schema-outline="" className="divide-y divide-border">
        {unfoldedRows(rows, folded).map((row) => (
          <SchemaOutlineRow
            key={row.pointer}
            row={row}
            isFolded={folded.has(row.pointer)}
            onToggle={() => toggle(row.pointer)}
          />
        ))}
      </ul>
    </>
  )
}

interface SchemaOutlineRowProps {
  row: SchemaFieldRow
  isFolded: boolean
  onToggle(): void
}

/**
 * Depth 1 starts at the edge, depth 3 is 32 pixels in, and from depth 9 on it stays at 128.
 */
const INDENT_PX = 16
/** Below this, rows stand no further to the right, or a narrow place would have no room for them. */
const DEEPEST_INDENT = 8
const MOST_VALUES = 50
/**
 * Shortens only what is shown. Keys keep the full value, so two long values that begin alike stay
 * distinct.
 */
const LONGEST_VALUE = 200

function SchemaOutlineRow({ row, isFolded, onToggle }: SchemaOutlineRowProps) {
  // A kindTag changes the badge of the constant from "=" to "kind" and hides the description. Rows
  // named [] never say optional, even when not required.
  const { name, depth, typeLabel, kindTag, constValue, enumValues, description, constraints } = row
  // Counted before duplicates are removed: 60 values give "10 more", even if some of the first 50
  // are alike. Those are merged because each value is also its badge's key. With 50 or fewer this
  // is zero or negative, and nothing is said.
  const valuesLeft = enumValues.length - MOST_VALUES
  return (
    <li
      data-schema-field={cutText(name)}
      className="flex gap-1.5 py-1"
      style={{ paddingInlineStart: Math.min(depth - 1, DEEPEST_INDENT) * INDENT_PX }}
    >
      {row.hasChildren ? (
        <JsonIconButton
          Icon={isFolded ? ChevronRightGlyph : ChevronDownGlyph}
          title={isFolded ? 'Expand' : 'Collapse'}
          aria-expanded={!isFolded}
          onClick={onToggle}
        />
      ) : (
        <span className="w-4 shrink-0" />
      )}
      <div className="min-w-0">
        <div className="flex flex-wrap items-center gap-x-1.5">
          <span className="wrap-anywhere min-w-0 font-mono text-callout">{cutText(name)}</span>
          <span className="wrap-anywhere min-w-0 font-mono text-footnote text-muted-foreground">
            {cutText(typeLabel)}
          </span>
          {constValue !== null && (
            <ControlBadge tone={kindTag ? 'info' : 'neutral'}>
              {`${kindTag ? 'kind' : '='} ${cutText(constValue, LONGEST_VALUE)}`}
            </ControlBadge>
          )}
          {!row.required && name !== '[]' && <ControlBadge tone="warning">optional</ControlBadge>}
          {row.nullable && <ControlBadge>nullable</ControlBadge>}
          {[...new Set(enumValues.slice(0, MOST_VALUES))].map((value) => (
            <ControlBadge key={value}>{cutText(value, LONGEST_VALUE)}</ControlBadge>
          ))}
          {valuesLeft > 0 && (
            <span className="text-footnote text-muted-foreground">{`${formatCount(valuesLeft)} more`}</span>
          )}
          {constraints.map((constraint) => (
            <span key={constraint} className="wrap-anywhere min-w-0 font-mono text-footnote text-muted-foreground">
              {cutText(constraint, LONGEST_VALUE)}
            </span>
          ))}
        </div>
        {description !== null && !kindTag && (
          <p className="wrap-anywhere text-footnote text-muted-foreground">{cutText(description)}</p>
        )}
      </div>
    </li>
  )
}
