/*
 * Sums up a schema in a strip of rows: the form it came in, the soundness of its structure, then
 * one row for each provider. The caller's structure findings and those in the providers' report
 * are brought into one shape, and each row works out its verdict from the findings it is given.
 * The structure row shows at once, while the provider rows wait for the report. A failed check
 * replaces them with a single row that offers another try, and a host that can't ask leaves them
 * out.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Spinner } from '@quendal/design-system/spinner'
import { CheckGlyph, TriangleAlertGlyph, XGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { type ReactNode, useState } from 'react'
import {
  type ProviderCheckReport,
  providerVerdicts,
  SCHEMA_PROVIDERS,
  type SchemaDocument,
  type SchemaFinding,
} from '../../schema'
import { JSON_TOKEN_COLORS } from '../../viewer/colours'
import { pluralCount } from '../../viewer/plural-count'
import { JsonErrorMenuSlot } from '../../viewer/slots'
import { cutText } from '../cut-text'
import type { SchemaCheckState } from './schema-check'

/**
 * Typed by the forms of the wrapper, so a form without a label doesn't compile.
 */
const SCHEMA_FORM_LABELS: Readonly<Record<SchemaDocument['wrapper']['form'], string>> = {
  bare: 'JSON Schema',
  output_envelope: 'Output schema',
  response_format: 'Response format',
  tool: 'Tool parameters',
}

interface ProviderStripProps {
  doc: SchemaDocument
  structure: readonly SchemaFinding[]
  check: SchemaCheckState
  retry(): void
}

/** What the schema came in, whether it is sound, and which providers take it. */
export function ProviderStrip({ doc: { wrapper }, structure, check, retry }: ProviderStripProps) {
  // Stays undefined until the check is done; the provider rows take that as pending, and the
  // structure row goes without the reported findings.
  const report = check.at === 'done' ? check.report : undefined
  // The report may repeat what the structure findings already say. Messages alone are compared, so
  // the same words at another pointer count as known.
  const known = new Set(structure.map(({ message }) => message))
  const reported = findingsFor(report, 'structural').filter(({ message }) => !known.has(message))
  // With null nothing is drawn, as for a form that has no such member; false is an answer and
  // reads 'not strict'.
  const strict = 'strict' in wrapper ? wrapper.strict : null
  return (
    <div data-json-provider-strip="" className="flex flex-col gap-0.5 border-border border-b px-3 py-1.5">
      <div className="flex min-w-0 flex-wrap items-center gap-x-[2ch]">
        <span className="text-muted-foreground">Form</span>
        {SCHEMA_FORM_LABELS[wrapper.form]}
        {wrapper.form !== 'bare' && wrapper.name && (
          <span className="wrap-anywhere min-w-0" style={{ color: JSON_TOKEN_COLORS.key }}>
            {cutText(wrapper.name)}
          </span>
        )}
        {strict !== null && <span className="text-muted-foreground">{strict ? 'strict' : 'not strict'}</span>}
      </div>
      <ProviderRow id="structure" label="Structure" findings={[...structure, ...reported]} />
      {check.at === 'failed' ? (
        <div data-provider="all" data-verdict="failed" className="flex flex-wrap items-center gap-1.5">
          <VerdictMark verdict="failed" />
          Providers
          <span className="text-warning-ink">{`Check failed: ${cutText(check.error)}`}</span>
          <JsonErrorMenuSlot error={check.error} />
          <Button variant="quiet" placement="inline" onClick={retry}>
            Check again
          </Button>
        </div>
      ) : (
        check.at !== 'unavailable' &&
        SCHEMA_PROVIDERS.map(({ id, label }) => (
          <ProviderRow key={id} id={id} label={label} findings={report && ownFindings(report, id)} pending="Checking" />
        ))
      )}
    </div>
  )
}

/**
 * Picks the findings of one provider, or those under the id 'structural', and gives them the shape
 * of the structure findings. Any severity but 'error' becomes a warning, and path becomes pointer;
 * without a report the list is empty.
 */
const findingsFor = (report: ProviderCheckReport | undefined, id: string): SchemaFinding[] =>
  (report?.findings ?? [])
    .filter(({ provider }) => provider === id)
    .map(({ severity, path, message }) => ({
      severity: severity === 'error' ? 'error' : 'warning',
      pointer: path,
      message,
    }))

/** What only concerns this provider. What is wrong with the structure stands in a row of its own. */
function ownFindings(report: ProviderCheckReport, id: string): SchemaFinding[] {
  const findings = findingsFor(report, id)
  // A provider can be rejected without an error of its own, when the structure is at fault.
  const isRefused = providerVerdicts(report).get(id)?.verdict === 'rejected'
  if (!isRefused || findings.some(({ severity }) => severity === 'error')) return findings
  // ProviderRow knows only the findings, so without this added error it would call a rejected
  // provider valid. It is put first and points at the root: a provider with two warnings then
  // shows one error and two notes.
  return [{ severity: 'error', pointer: '#', message: 'Refused for the structure errors above' }, ...findings]
}

interface ProviderRowProps {
  id: string
  label: string
  /** Missing while it is checked. */
  findings: readonly SchemaFinding[] | undefined
  pending?: ReactNode
}

function ProviderRow({ id, label, findings, pending }: ProviderRowProps) {
  const [showsNotes, setShowsNotes] = useState(false)
  const errors = findings?.filter(({ severity }) => severity === 'error') ?? []
  const notes = findings?.filter(({ severity }) => severity !== 'error') ?? []
  // Undefined and empty differ: undefined is still being checked, empty is accepted. Errors
  // outweigh notes, so one error and three notes give 'rejected', and three notes alone give
  // 'adapted', which also reads as valid.
  const verdict = !findings ? 'pending' : errors.length > 0 ? 'rejected' : notes.length > 0 ? 'adapted' : 'accepted'
  return (
    <div data-provider={id} data-verdict={verdict}>
      <div className="flex flex-wrap items-center gap-1.5">
        <VerdictMark verdict={verdict} />
        {label}
        {verdict === 'pending' && <span className="text-muted-foreground">{pending}</span>}
        {verdict === 'rejected' && (
          <>
            <span className="text-destructive-ink">{`Not valid · ${pluralCount(errors.length, 'error')}`}</span>
            <JsonErrorMenuSlot
              state="guidance"
              error={`${label}: ${errors.map(({ pointer, message }) => `${pointer || '#'} ${message}`).join('\n')}`}
            />
          </>
        )}
        {(verdict === 'accepted' || verdict === 'adapted') && <span className="text-success-ink">Valid</span>}
        {notes.length > 0 && (
          <>
            <span className="text-muted-foreground">·</span>
            <Button
              variant="quiet"
              placement="inline"
              aria-expanded={showsNotes}
              onClick={() => setShowsNotes(!showsNotes)}
            >
              {`${showsNotes ? 'Hide' : 'Show'} ${pluralCount(notes.length, 'note')}`}
            </Button>
          </>
        )}
      </div>
      <FindingLines findings={showsNotes ? [...errors, ...notes] : errors} />
    </div>
  )
}

/** A schema of megabytes may have a fault in each of its fields. */
const MOST_FINDINGS = 200

/**
 * Draws 200 lines at most and counts the rest, so 250 findings end in '50 more'. ProviderRow puts
 * errors first, so notes are the first to be cut.
 */
const FindingLines = ({ findings }: { findings: readonly SchemaFinding[] }) => (
  <>
    {findings.slice(0, MOST_FINDINGS).map(({ severity, pointer, message }, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: findings may be alike, and are only replaced as a whole.
      <div key={index} className="flex gap-1.5 ps-5">
        <span className="max-w-1/2 shrink-0 truncate text-muted-foreground">{cutText(pointer || '#')}</span>
        <span
          title={cutText(message)}
          className={cn('truncate', severity === 'error' ? 'text-destructive-ink' : 'text-warning-ink')}
        >
          {cutText(message)}
        </span>
      </div>
    ))}
    {findings.length > MOST_FINDINGS && (
      <div className="ps-5 text-muted-foreground">{`${formatCount(findings.length - MOST_FINDINGS)} more`}</div>
    )}
  </>
)

type Verdict = 'pending' | 'accepted' | 'adapted' | 'rejected' | 'failed'

/**
 * Accepted and adapted both fall through to the tick; 'failed' comes from the strip's own row for
 * the whole check, not from a single provider.
 */
function VerdictMark({ verdict }: { verdict: Verdict }) {
  if (verdict === 'pending') return <Spinner size="xs" tone="muted" label="Checking" />
  if (verdict === 'failed') return <TriangleAlertGlyph className="size-3 shrink-0 text-warning-ink" />
  if (verdict === 'rejected') return <XGlyph className="size-3 shrink-0 text-destructive-ink" />
  return <CheckGlyph className="size-3 shrink-0 text-success-ink" />
}
