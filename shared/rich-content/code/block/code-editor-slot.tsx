import { useIsClient } from '@quendal/kit/lazy'
import { useEffect, useState } from 'react'
import { awaitHostLoader, useHostLoaderSettled } from '../../host/loader'
import { BARE_HOST_ATTRS, warnHostMissing } from '../../host/missing'
import { useHostCapability } from '../../host/store'

interface CodeEditorProps {
  language: string
  fileExtension?: string
  initialCode: string
  onChange(code: string): void
  mode: 'light' | 'dark'
  height: string
  readOnly?: boolean
  showCopyButton: boolean
  showFormatButton: boolean
  showResetButton: boolean
  showWordWrapToggle: boolean
  showMinimapToggle: boolean
  /** Formats the code whenever it rises. */
  formatTrigger: number
  controlledWordWrap: 'on' | 'off'
  controlledMinimap: boolean
}

/** The host's editor. A text area takes its place where there is none. */
export function CodeEditorSlot(props: CodeEditorProps) {
  const isClient = useIsClient()
  const isSettled = useHostLoaderSettled()
  const HostEditor = useHostCapability('app')?.SmallCodeEditor
  useEffect(() => void awaitHostLoader(), [])

  if (isClient && HostEditor) return <HostEditor {...props} />
  if (isClient && isSettled) return <PlainCodeEditor {...props} />
  return <div aria-busy data-code-editor-loading="" className="min-h-24 animate-pulse bg-muted" />
}

function PlainCodeEditor({ initialCode, onChange, readOnly, language }: CodeEditorProps) {
  const [state, setState] = useState({ initialCode, text: initialCode })
  if (state.initialCode !== initialCode) setState({ initialCode, text: initialCode })
  useEffect(() => {
    warnHostMissing('app.SmallCodeEditor', 'code is edited in a plain text area', { loud: true })
  }, [])
  return (
    <textarea
      {...BARE_HOST_ATTRS}
      aria-label={`Edit ${language} code`}
      spellCheck={false}
      // biome-ignore lint/a11y/noAutofocus: it appears when somebody asks for it, and wants to write.
      autoFocus
      readOnly={readOnly}
      value={state.text}
      onChange={({ target }) => {
        setState({ initialCode, text: target.value })
        onChange(target.value)
      }}
      rows={state.text.split('\n').length + 1}
      className="block min-h-24 w-full resize-y bg-background px-4 py-3 font-mono text-code text-foreground outline-none focus-visible:ring-2 focus-visible:ring-ring focus-visible:ring-inset"
    />
  )
}
