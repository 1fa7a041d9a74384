/*
 * Shows a row of badges, one for the schema's structure and one for each provider, with the
 * findings of the open one below. Structure findings come from the caller, and provider findings
 * are taken from the report in the check. Both are brought into one shape, so a single list draws
 * them. At most one section is open at a time.
 */
import { ControlBadge } from '@quendal/design-system/badge'
import { Button } from '@quendal/design-system/control-button'
import { CircleAlertGlyph, CircleCheckGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { useState } from 'react'
import { cutText } from '../panes/cut-text'
import { providerVerdicts, SCHEMA_PROVIDERS, type SchemaFinding } from '../schema'
import type { ProviderCheck } from './provider-check'

interface SchemaChecksPanelProps {
  findings: readonly SchemaFinding[]
  check: ProviderCheck
  /** Whether the host asks providers. */
  hasProviders: boolean
}

/**
 * The count is the number of findings, and only the adapted face uses it: three findings give
 * "adapted (3)".
 */
const FACES = {
  accepted: { tone: 'success', words: () => 'passes' },
  adapted: { tone: 'warning', words: (count: number) => `adapted (${count})` },
  rejected: { tone: 'destructive', words: () => 'rejected' },
} as const

/**
 * Words for a provider without a verdict. A finished check can still lack one for some provider,
 * which is why done has an entry too.
 */
const UNANSWERED = { failed: 'unchecked', waiting: 'waiting', checking: 'checking', done: 'checking' } as const

/** Whether the schema is sound, and whether the providers of models take it. */
export function SchemaChecksPanel({ findings, check, hasProviders }: SchemaChecksPanelProps) {
  // Holds 'structure' or a provider's id, so the two share one set of names.
  const [open, setOpen] = useState<string>()
  // Pressing the open section closes it, and pressing another replaces it.
  const toggle = (section: string) => setOpen(open === section ? undefined : section)
  const verdicts = check.report && providerVerdicts(check.report)
  // Structure findings call their place a pointer, which is renamed to path for the list. If a new
  // check begins while a provider is open, its findings vanish with the report, but the section
  // stays chosen and fills again when the next report has that provider.
  const shown =
    open === 'structure'
      ? findings.map(({ pointer, ...finding }) => ({ ...finding, path: pointer }))
      : open && verdicts?.get(open)?.findings
  return (
    <div className="flex flex-col gap-1">
      <div className="flex flex-wrap items-center gap-1">
        <StructureButton findings={findings} isOpen={open === 'structure'} onPress={() => toggle('structure')} />
        {hasProviders &&
          SCHEMA_PROVIDERS.map(({ id, label }) => {
            const answer = verdicts?.get(id)
            // Stays undefined without an answer, and the badge then falls back to the status of
            // the whole check.
            const face = answer && FACES[answer.verdict]
            return (
              <button
                key={id}
                type="button"
                data-schema-provider={id}
                data-verdict={answer?.verdict ?? check.status}
                aria-expanded={open === id}
                disabled={!answer || answer.findings.length === 0}
                onClick={() => toggle(id)}
              >
                <ControlBadge tone={face?.tone}>
                  {`${label}: ${face ? face.words(answer.findings.length) : UNANSWERED[check.status]}`}
                </ControlBadge>
              </button>
            )
          })}
      </div>
      {check.status === 'failed' && (
        <p className="text-footnote text-muted-foreground">{`Provider check unavailable: ${check.error}`}</p>
      )}
      {shown && <SchemaFindingList findings={shown} />}
    </div>
  )
}

interface StructureButtonProps {
  findings: readonly SchemaFinding[]
  isOpen: boolean
  onPress(): void
}

function StructureButton({ findings, isOpen, onPress }: StructureButtonProps) {
  const errors = findings.filter(({ severity }) => severity === 'error').length
  // One error outranks any number of lesser findings: one error and two warnings read "1 structure
  // error", and the two warnings alone read "2 notes".
  const [icon, words] =
    errors > 0
      ? [<CircleAlertGlyph key="error" />, `${errors} structure error${errors === 1 ? '' : 's'}`]
      : findings.length > 0
        ? [<TriangleAlertGlyph key="notes" />, `${findings.length} notes`]
        : [<CircleCheckGlyph key="valid" />, 'Valid schema']
  return (
    <Button variant="quiet" icon={icon} aria-expanded={isOpen} onClick={onPress}>
      {words}
    </Button>
  )
}

interface SchemaFindingListProps {
  findings: readonly { readonly severity: string; readonly message: string; readonly path: string }[]
}

/**
 * Limits how many elements a very faulty schema can put on the page. Of 250 findings, 200 are
 * drawn and the last line says "50 more".
 */
const MOST_FINDINGS = 200

const SchemaFindingList = ({ findings }: SchemaFindingListProps) => (
  <ul className="flex flex-col gap-1 text-footnote">
    {findings.slice(0, MOST_FINDINGS).map(({ severity, message, path }, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: findings may be alike, and the list is only replaced as a whole.
      <li key={index} className="flex items-start gap-1.5">
        {severity === 'error' ? (
          <CircleAlertGlyph className="orvek-line-icon-sm text-destructive-ink" />
        ) : (
          <TriangleAlertGlyph className="orvek-line-icon-sm text-warning-ink" />
        )}
        <span className="wrap-anywhere min-w-0">
          {cutText(message)} <span className="font-mono text-muted-foreground">{cutText(path)}</span>
        </span>
      </li>
    ))}
    {findings.length > MOST_FINDINGS && (
      <li className="text-muted-foreground">{`${formatCount(findings.length - MOST_FINDINGS)} more`}</li>
    )}
  </ul>
)
