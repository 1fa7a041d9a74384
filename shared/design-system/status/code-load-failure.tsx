import type { ErrorNoticeProps } from '@quendal/design-system/errors'
import { ErrorNotice } from '@quendal/design-system/errors'
import { CODE_LOAD_FAILURE_LINE, ReloadPageButton } from '@quendal/design-system/reload'
import { announceCodeLoadFace } from '@quendal/kit/chunk-loading/events'
import { type ReactNode, useEffect } from 'react'

interface CodeLoadFailureProps extends Pick<ErrorNoticeProps, 'size' | 'error'> {
  /** The part that is missing, such as "the editor". */
  what: string
  /** More ways out. */
  extra?: ReactNode
  className?: string
}

/** Stands in the place of a part whose code could not be loaded. */
export function CodeLoadFailure({ what, error, extra, className = 'm-3', size = 'default' }: CodeLoadFailureProps) {
  useEffect(() => {
    announceCodeLoadFace(true)
    return () => announceCodeLoadFace(false)
  }, [])
  return (
    <div data-code-load-failure="" className={className}>
      <ErrorNotice
        size={size}
        title={`Couldn't load ${what}`}
        message={CODE_LOAD_FAILURE_LINE}
        error={error}
        operation={`Load ${what}`}
        actions={
          <>
            <ReloadPageButton />
            {extra}
          </>
        }
      />
    </div>
  )
}
