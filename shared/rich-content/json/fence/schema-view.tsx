/*
 * Draws the summary of one JSON Schema document. Each new `doc` is outlined once, and the
 * resulting rows feed both the figures in the top line and the field list at the bottom. The
 * findings of the local check and the state of the provider check meet in the checks panel. The
 * provider report also goes up to the parent through an effect, so a parent can react to it
 * without running the check itself.
 */
import { ControlBadge } from '@quendal/design-system/badge'
import { cn } from '@quendal/design-system/cn'
import { ShapesGlyph } from '@quendal/icons/glyphs'
import { formatBytes } from '@quendal/kit/format'
import { useCheckOutputSchema } from '@quendal/rich-content/blocks/app-bindings/diagrams'
import { useEffect, useEffectEvent, useMemo } from 'react'
import {
  checkSchemaDocument,
  OUTLINE_ROW_LIMIT,
  outlineSchema,
  type SchemaDocument,
  type SchemaWrapper,
  schemaStats,
} from '../schema'
import { type ProviderCheckReport, useProviderCheck } from './provider-check'
import { SchemaChecksPanel } from './schema-checks-panel'
import { SchemaOutline } from './schema-outline'

/**
 * The record is keyed by every form a wrapper can have, so a new form doesn't compile until it has
 * a label here.
 */
const WRAPPER_LABELS: Readonly<Record<SchemaWrapper['form'], string>> = {
  bare: 'JSON Schema',
  output_envelope: 'Output schema',
  response_format: 'Response format',
  tool: 'Tool parameters',
}

interface JsonSchemaViewProps {
  doc: SchemaDocument
  isStreamActive?: boolean
  /**
   * Called after the first render and again when the report changes; the report may be null.
   */
  onProviderReport?(report: ProviderCheckReport | null): void
  className?: string
}

/** Sums up a JSON Schema: what holds it, how large it is, whether it can be used, and its fields. */
export function JsonSchemaView({ doc, isStreamActive = false, onProviderReport, className }: JsonSchemaViewProps) {
  const { rows, stats, findings } = useMemo(() => {
    // The rows are also handed to `schemaStats`, so the figures rest on the same outline that is
    // listed below them.
    const outlined = outlineSchema(doc.schema)
    return { rows: outlined, stats: schemaStats(doc.schema, outlined), findings: checkSchemaDocument(doc) }
  }, [doc])
  const checkSchema = useCheckOutputSchema()
  const check = useProviderCheck(checkSchema, doc, isStreamActive)
  const { report } = check
  // As an effect event it reads the latest callback without being a dependency: a parent that
  // passes a new function on each render isn't told the same report again.
  const tell = useEffectEvent(() => onProviderReport?.(report))
  // biome-ignore lint/correctness/useExhaustiveDependencies: told when the report changes.
  useEffect(() => tell(), [report])

  const { wrapper } = doc
  // Null means that this wrapper has no such member, and no badge is drawn. False is an answer of
  // its own and draws "not strict".
  const strict = 'strict' in wrapper ? wrapper.strict : null
  return (
    <div data-json-schema-view="" className={cn('flex flex-col gap-2 px-3 py-2 text-callout', className)}>
      <div className="flex flex-wrap items-center gap-1.5">
        <ControlBadge tone="primary">{WRAPPER_LABELS[wrapper.form]}</ControlBadge>
        {wrapper.form !== 'bare' && wrapper.name && (
          <span className="wrap-anywhere min-w-0 font-mono">{wrapper.name}</span>
        )}
        {strict !== null && (
          <ControlBadge tone={strict ? 'success' : 'warning'}>{strict ? 'strict' : 'not strict'}</ControlBadge>
        )}
        <span className="text-footnote text-muted-foreground tabular-nums">
          {`${stats.fields} fields · ${stats.objects} objects · depth ${stats.maxDepth} · ${formatBytes(stats.bytes)}`}
        </span>
      </div>
      {stats.kinds.length > 0 && (
        <div className="flex flex-wrap items-center gap-1.5 text-footnote text-muted-foreground">
          <ShapesGlyph className="size-3" />
          Kinds it pins
          {stats.kinds.map((kind) => (
            <ControlBadge key={kind} tone="info">
              {kind}
            </ControlBadge>
          ))}
        </div>
      )}
      <SchemaChecksPanel findings={findings} check={check} hasProviders={Boolean(checkSchema)} />
      <SchemaOutline rows={rows} />
      {rows.length >= OUTLINE_ROW_LIMIT && (
        <p className="text-footnote text-muted-foreground">
          {`Showing the first ${OUTLINE_ROW_LIMIT} fields; copy the JSON for the rest.`}
        </p>
      )}
    </div>
  )
}
