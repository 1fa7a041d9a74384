import { copyTextToClipboard } from '@quendal/kit/clipboard'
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

/** The text that reached the clipboard; nothing when none did. */
async function copy(value: TapTargetCopyButtonProps['value']): Promise<string | undefined> {
  try {
    const text = typeof value === 'function' ? await value() : value
    return (await copyTextToClipboard(text)) ? text : undefined
  } catch (error) {
    console.error('[tap-target] the text to copy could not be made', error)
    return undefined
  }
}

/** Copies a text, and shows for a moment whether that worked. */
export function TapTargetCopyButton({ value, onCopied, ariaLabel = 'Copy', ...props }: TapTargetCopyButtonProps) {
  // Absent until the first press. A new record for every copy, so that each one starts the time anew.
  const [latest, setLatest] = useState<{ outcome?: keyof typeof OUTCOMES }>()
  const shown = latest?.outcome && OUTCOMES[latest.outcome]

  useEffect(() => {
    if (!latest?.outcome) return
    const reset = setTimeout(() => setLatest({}), COPY_FEEDBACK_MS)
    return () => clearTimeout(reset)
  }, [latest])

  async function press() {
    setLatest({})
    const text = await copy(value)
    setLatest({ outcome: text === undefined ? 'failed' : 'copied' })
    if (text !== undefined) onCopied?.(text)
  }

  const state = shown ?? { tone: undefined, children: SQUARES }
  return (
    <>
      <TapWrap
        {...props}
        {...state}
        {...(props.tooltip === false && { tooltip: false })}
        ariaLabel={ariaLabel}
        ownOutcome
        onClick={press}
      />
      {latest && (
        <span role="status" className="sr-only">
          {shown?.tooltip}
        </span>
      )}
    </>
  )
}
