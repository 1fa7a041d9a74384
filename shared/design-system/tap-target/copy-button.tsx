import { isPromise } from '@quendal/design-system/press/outcome'
import { runReported } from '@quendal/design-system/press/run-reported'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { ownValue } from '@quendal/kit/own-value'
import { useEffect, useState } from 'react'
import { CHECK, CROSS } from './buttons/drawings'
import { TapWrap, type TapWrapProps } from './buttons/tap-wrap'

export const COPY_FEEDBACK_MS = 1600

const SQUARES = (
  <>
    <rect x={8} y={8} width={14} height={14} rx={2} />
    <path d="M4 16a2 2 0 0 1-2-2V4a2 2 0 0 1 2-2h10a2 2 0 0 1 2 2" />
  </>
)

const OUTCOMES = {
  copied: { tooltip: 'Copied', tone: 'success', icon: undefined, children: CHECK },
  failed: { tooltip: 'Copy failed', tone: 'destructive', icon: undefined, children: CROSS },
}

export interface TapTargetCopyButtonProps extends Omit<TapWrapProps, 'value' | 'onClick' | 'children'> {
  value: string | (() => string | Promise<string>)
  onCopied?(text: string): void
}

interface Latest {
  readonly at: 'rest' | 'waiting' | keyof typeof OUTCOMES
}

const outcomeOf = (latest: Latest | undefined) => ownValue(OUTCOMES, latest?.at)

/** Copies a text, and shows for a moment whether that worked. */
export function TapTargetCopyButton({ value, onCopied, ariaLabel = 'Copy', ...props }: TapTargetCopyButtonProps) {
  // Absent until the first press. A new record for every copy, so that each one starts the time anew.
  const [latest, setLatest] = useState<Latest>()
  const shown = outcomeOf(latest)

  useEffect(() => {
    if (!outcomeOf(latest)) return
    const reset = setTimeout(() => setLatest({ at: 'rest' }), COPY_FEEDBACK_MS)
    return () => clearTimeout(reset)
  }, [latest])

  async function copy(): Promise<void> {
    let copied: string | undefined
    try {
      const making = typeof value === 'function' ? value() : value
      // Only a text that is still being made takes long enough to wait for.
      setLatest({ at: isPromise(making) ? 'waiting' : 'rest' })
      const text = await making
      if (await copyTextToClipboard(text)) copied = text
    } catch (error) {
      console.error('[tap-target] the text to copy could not be made', error)
    }
    setLatest({ at: copied === undefined ? 'failed' : 'copied' })
    if (copied !== undefined) onCopied?.(copied)
  }

  const state = shown ?? { tone: undefined, children: SQUARES }
  return (
    <>
      <TapWrap
        {...props}
        {...state}
        {...(props.tooltip === false && { tooltip: false })}
        ariaLabel={ariaLabel}
        loading={latest?.at === 'waiting'}
        // No promise goes to the button: its busy glyph would stand before the check for a while.
        onClick={() => void runReported(copy)}
      />
      {latest && (
        <span role="status" className="sr-only">
          {shown?.tooltip}
        </span>
      )}
    </>
  )
}
