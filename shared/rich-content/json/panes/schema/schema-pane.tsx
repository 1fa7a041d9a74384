/*
 * Shows a JSON value as a schema, or says that it isn't one. A detected document goes to the body,
 * which derives rows, figures and structural findings from it in one step and gets the provider
 * check separately, as a state that changes over time. Both kinds of result meet in the verdict
 * and in the provider strip. Which rows are closed is kept here and handed to the table, so that
 * the bar's buttons and the table's toggles work on one set.
 */
import { cn } from '@quendal/design-system/cn'
import { formatBytes, formatCount } from '@quendal/kit/format'
import { useMemo, useState } from 'react'
import {
  checkSchemaDocument,
  detectSchemaDocument,
  OUTLINE_ROW_LIMIT,
  outlineSchema,
  type SchemaDocument,
  schemaStats,
} from '../../schema'
import { JsonSubbar, SubbarButton, SubbarDivider } from '../../viewer/bars'
import type { JsonViewContext } from '../../viewer/context'
import { JSON_MONO_CLASS } from '../../viewer/mono'
import { pluralCount } from '../../viewer/plural-count'
import { JsonViewModes } from '../../viewer/view-modes'
import { PaneScroll } from '../pane-frames'
import { SchemaOutlineTable } from './outline-table'
import { ProviderStrip } from './provider-strip'
import { schemaVerdict, useSchemaPaneCheck } from './schema-check'
import { collapseSingleVariants, schemaPaneRows } from './schema-rows'

/** A JSON Schema: whether it can be used, and its fields. */
export function JsonSchemaPane({ ctx }: { ctx: JsonViewContext }) {
  const { data } = ctx
  // The body's memo depends on this object, so it has to stay the same one until the data changes.
  const doc = useMemo(() => detectSchemaDocument(data), [data])
  if (doc) return <SchemaPaneBody ctx={ctx} doc={doc} />
  return (
    <>
      <JsonSubbar end={ctx.metrics}>
        <JsonViewModes ctx={ctx} />
      </JsonSubbar>
      <PaneScroll ctx={ctx} className={cn('px-3 py-2 text-muted-foreground', JSON_MONO_CLASS)}>
        Not a schema
      </PaneScroll>
    </>
  )
}

const VERDICT_TONES = {
  destructive: 'text-destructive-ink',
  warning: 'text-warning-ink',
  success: 'text-success-ink',
  muted: 'text-muted-foreground',
}

function SchemaPaneBody({ ctx, doc }: { ctx: JsonViewContext; doc: SchemaDocument }) {
  // `capped` is settled before single variants are collapsed, so a cut list may end up with fewer
  // rows than the limit. The figures come from an outline of their own, without the unused
  // definitions that the pane adds at its end.
  const { rows, capped, stats, structure } = useMemo(() => {
    const outline = schemaPaneRows(doc.schema)
    return {
      rows: collapseSingleVariants(outline.rows),
      capped: outline.capped,
      stats: schemaStats(doc.schema, outlineSchema(doc.schema, OUTLINE_ROW_LIMIT, { resolveRefs: true })),
      structure: checkSchemaDocument(doc),
    }
  }, [doc])
  const { state: check, retry } = useSchemaPaneCheck(doc.schema)
  const verdict = schemaVerdict(structure, check)
  const [descriptions, setDescriptions] = useState(true)
  // Holds pointers of closed rows, so an empty set means that all is open. Each change makes a new
  // set, since React ignores one that was changed in place.
  const [closed, setClosed] = useState<ReadonlySet<string>>(new Set())
  // The root is left out, so that collapsing all still leaves the top-level fields in sight.
  // Deeper holders are closed as well: opening a field at depth 1 then shows its fields at depth
  // 2, but nothing below them.
  const holders = rows.filter(({ depth, hasChildren }) => depth > 0 && hasChildren)
  // The time is known only once the check is done, and until then the bar leaves it out.
  const facts = [
    pluralCount(stats.fields, 'field'),
    `depth ${stats.maxDepth}`,
    formatBytes(stats.bytes),
    ...(check.at === 'done' ? [`${check.ms} ms`] : []),
  ]
  return (
    <>
      <JsonSubbar
        end={
          <>
            {facts.join(' · ')}
            <span data-json-schema-verdict="" className={VERDICT_TONES[verdict.tone]}>
              {verdict.text}
            </span>
          </>
        }
      >
        <SubbarButton
          title="Show the description column"
          active={descriptions}
          onClick={() => setDescriptions(!descriptions)}
        >
          Descriptions
        </SubbarButton>
        <SubbarDivider />
        <SubbarButton
          title="Open every nested field"
          aria-disabled={closed.size === 0}
          onClick={() => setClosed(new Set())}
        >
          Expand all
        </SubbarButton>
        <SubbarButton
          title="Show the top-level fields only"
          disabled={holders.length === 0}
          onClick={() => setClosed(new Set(holders.map(({ pointer }) => pointer)))}
        >
          Collapse all
        </SubbarButton>
        <JsonViewModes ctx={ctx} />
      </JsonSubbar>
      <PaneScroll ctx={ctx} className={JSON_MONO_CLASS}>
        <ProviderStrip doc={doc} structure={structure} check={check} retry={retry} />
        <SchemaOutlineTable
          rows={rows}
          descriptions={descriptions}
          closed={closed}
          toggle={(pointer) => setClosed(closed.symmetricDifference(new Set([pointer])))}
        />
        {capped && (
          <p className="px-3 py-1 text-muted-foreground">{`First ${formatCount(OUTLINE_ROW_LIMIT)} fields shown`}</p>
        )}
      </PaneScroll>
    </>
  )
}
