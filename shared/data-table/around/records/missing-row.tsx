/*
 * Tells a person why a record named by an id isn't shown, and offers a way on. If the host can
 * resolve ids, a lookup starts after the first render; its answer or failure then sets the title,
 * icon, details and link. Without a resolver the notice is final at once.
 */
import type { MissingRowAnswer } from '@quendal/data-table/model/settings/opening-settings'
import { Button } from '@quendal/design-system/control-button'
import { EmptyState } from '@quendal/design-system/empty-state'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { HostLink } from '@quendal/design-system/links'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { RecordId } from '@quendal/design-system/record-id'
import { SearchGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { isTrimmedUuid } from '@quendal/kit/format'
import { useEffect, useState } from 'react'
import { missingRowTitle } from './missing-row-words'

interface MissingRowProps {
  id: string
  /** What a row is. "record" when absent. */
  recordLabel?: string
  /** Looks the record up where the table can't. */
  resolve?(id: string): Promise<MissingRowAnswer | null | undefined>
  onClose(): void
}

/**
 * A finished lookup. The id says whose result it is; with neither a status nor a failure, the host
 * simply knew nothing of the record.
 */
interface Found {
  readonly id: string
  readonly answer?: MissingRowAnswer | null
  readonly failure?: string
}

function useLookUp(id: string, resolve: MissingRowProps['resolve']) {
  const [found, setFound] = useState<Found>()
  // A host may pass a new function on each render. The effect reads it through the ref and depends
  // only on whether there is one, so a render alone doesn't repeat the lookup.
  const latest = useLatestRef(resolve)
  const canResolve = resolve !== undefined
  useEffect(() => {
    if (!canResolve) return
    let isGone = false
    // A result that arrives after the id changed or the notice went away is dropped, so a slow
    // answer for A can't replace the one for B.
    const tell = (result: Omit<Found, 'id'>) => isGone || setFound({ id, ...result })
    void (async () => {
      try {
        // The await sits inside the try, so a resolver that throws at once and one whose promise
        // rejects both end as a failure.
        tell({ answer: await latest.current?.(id) })
      } catch (error) {
        tell({ failure: peopleErrorSentence(error) })
      }
    })()
    return () => {
      isGone = true
    }
  }, [id, canResolve, latest])
  // Right after a change from A to B the state still holds A's result. Comparing ids hides it in
  // that very render, and the lookup counts as running until B's own result is in.
  const own = found?.id === id ? found : undefined
  return { isRunning: canResolve && !own, answer: own?.answer, failure: own?.failure }
}

/** Stands where a row would, which the address names and the table hasn't. */
export function MissingRow({ id, recordLabel = 'record', resolve, onClose }: MissingRowProps) {
  const { isRunning, answer, failure } = useLookUp(id, resolve)
  // Denied access and a failed lookup get the warning icon; a record that is archived or unknown
  // gets the search icon.
  const hasAlert = answer?.status === 'no_access' || failure !== undefined
  const href = safeHref(answer?.href)
  // The attribute holds the answer's status once there is one, "resolving" while the lookup runs,
  // and "unknown" otherwise, also after a failure.
  return (
    <div
      data-orvek-missing-row={answer?.status ?? (isRunning ? 'resolving' : 'unknown')}
      className="grid h-full place-items-center p-4"
    >
      <EmptyState
        icon={hasAlert ? <TriangleAlertGlyph /> : <SearchGlyph />}
        title={missingRowTitle({ noun: recordLabel.toLowerCase(), isRunning, answer })}
        line={
          <span className="wrap-anywhere flex flex-col items-center gap-1">
            {answer?.detail && <span>{answer.detail}</span>}
            {failure && <span>{failure}</span>}
            {isTrimmedUuid(id) ? (
              <RecordId value={id} label="Id" labelled />
            ) : (
              <span className="font-mono text-footnote">{id}</span>
            )}
          </span>
        }
        action={
          <>
            {href && (
              <Button variant="primary" asChild>
                <HostLink href={href}>{answer?.hrefLabel ?? 'Open it'}</HostLink>
              </Button>
            )}
            <Button variant="outline" onClick={onClose}>
              Close
            </Button>
          </>
        }
      />
    </div>
  )
}
