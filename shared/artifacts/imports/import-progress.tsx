import { Button } from '@quendal/design-system/control-button'
import { Spinner } from '@quendal/design-system/spinner'
import { AnswerRegion } from '@quendal/records-ui/import-panel/answer-region'
import { type ReactNode, useRef, useState } from 'react'

/** How patient an import is with the service: the person may give it up once it has been silent for a while. */
export function usePatience() {
  const [isSilent, setSilent] = useState(false)
  const stopping = useRef(new AbortController())
  return {
    isSilent,
    stop: () => stopping.current.abort(),
    begin() {
      stopping.current = new AbortController()
      setSilent(false)
      return { stop: stopping.current.signal, onSilence: setSilent }
    },
  }
}

interface ImportProgressProps {
  title: string
  patience: ReturnType<typeof usePatience>
  children?: ReactNode
}

/** Stands in the dialog while the import runs. */
export function ImportProgress({ title, patience, children }: ImportProgressProps) {
  return (
    <AnswerRegion className="flex flex-1 flex-col items-center justify-center gap-3 py-8 text-center outline-none">
      <Spinner size="3xl" tone="primary" />
      <p role="status" className="font-semibold">
        {title}
      </p>
      {children}
      {patience.isSilent && (
        <>
          <p role="status" className="text-callout text-warning-ink">
            The service has not answered for a while. You can wait, or stop and try again later.
          </p>
          <Button variant="outline" onClick={patience.stop}>
            Stop
          </Button>
        </>
      )}
    </AnswerRegion>
  )
}
