import { Button } from '@quendal/design-system/control-button'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { pageStorage } from '@quendal/kit/page-storage'
import { useEffect, useState } from 'react'
import { useRecordsClient } from '../reads'
import { ImportNotKept } from './not-kept'

interface BuiltInLineProps {
  tableId: string
  name: string
  headers: readonly string[]
}

/** Says that the platform has a page of its own for rows like these. */
export function BuiltInLine({ tableId, name, headers }: BuiltInLineProps) {
  const client = useRecordsClient()
  const [found, setFound] = useState<{ key: string; label: string }>()
  const keptAt = `quendal.records-ui.no-built-in:${tableId}`
  const [dismissal, setDismissal] = useState<'kept' | 'not-kept' | undefined>(() =>
    nullIfThrown(() => pageStorage('localStorage')?.getItem(keptAt)) ? 'kept' : undefined,
  )
  const key = JSON.stringify([name, headers])
  const isAsked = !dismissal && name.trim() !== '' && headers.length > 0
  // biome-ignore lint/correctness/useExhaustiveDependencies: name and headers are in the key.
  useEffect(() => {
    if (!isAsked) return
    let isCurrent = true
    void client.similarBuiltIn({ name, columns: headers }).then((answer) => {
      const label = answer.ok && answer.data?.builtin ? answer.data.label_plural : undefined
      if (isCurrent) setFound(label ? { key, label } : undefined)
    })
    return () => {
      isCurrent = false
    }
  }, [client, key, isAsked])
  const dismiss = () => {
    const storage = pageStorage('localStorage')
    const isKept = nullIfThrown(() => storage?.setItem(keptAt, '1') ?? storage !== undefined)
    setDismissal(isKept ? 'kept' : 'not-kept')
  }
  if (dismissal === 'not-kept') return <ImportNotKept what="choice" />
  if (!isAsked || found?.key !== key) return null
  return (
    <p data-testid="import-built-in-line" className="flex flex-wrap items-center gap-2 text-callout">
      <span>A built-in {found.label} page is available</span>
      <Button variant="quiet" size="sm" onClick={dismiss}>
        Dismiss
      </Button>
    </p>
  )
}

/** Why a person can't do something here. */
export const AccessLine = ({ sentence }: { sentence?: string | undefined }) =>
  sentence ? (
    <p data-records-ask-for-access="" className="text-callout text-muted-foreground">
      {sentence}
    </p>
  ) : null
