/*
 * Shows the state of one run: a head line, then the message of a failure or the output of a
 * finished run. The status decides what is drawn, and the component keeps no state of its own.
 * Closing is left to the caller through onClose, and the button for it appears once the run is
 * over.
 */
import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ErrorActions } from '@quendal/design-system/errors'
import { Spinner } from '@quendal/design-system/spinner'
import { TerminalGlyph, XGlyph } from '@quendal/icons/glyphs'
import type { CodeRunStatus } from './code-block-entry'

const ORIGIN = 'rich-content/CodeRunOutput'
const TALLEST_PX = 320

/**
 * The two early returns leave just the done state, the one that has a result. Exit code 1 after 5
 * ms of "python3 -" reads "Exit 1 · 5 ms · python3 -".
 */
function headLine(state: CodeRunStatus): string {
  if (state.status === 'running') return `Running ${state.place ?? 'in the sandbox'}…`
  if (state.status === 'error') return 'This code did not run'
  const { exitCode, durationMs, command } = state.result
  return `Exit ${exitCode} · ${durationMs} ms · ${command}`
}

export default function CodeRunOutput({ state, onClose }: { state: CodeRunStatus; onClose: () => void }) {
  const isRunning = state.status === 'running'
  // A finished run with a non-zero exit code counts as failed for the colour of the icon, though
  // its status is done; text on stderr alone doesn't.
  const failed = state.status === 'error' || (state.status === 'done' && state.result.exitCode !== 0)
  return (
    <section
      aria-label="Run output"
      aria-live="polite"
      data-find-ignore=""
      className="my-2 rounded-group border border-border bg-card text-card-foreground"
    >
      <div className="flex min-w-0 items-center gap-2 px-3 py-1.5 text-footnote">
        {isRunning ? (
          <Spinner />
        ) : (
          <TerminalGlyph size={14} className={cn('shrink-0', failed && 'text-destructive-ink')} />
        )}
        <span className="min-w-0 flex-1 truncate">{headLine(state)}</span>
        <ErrorActions origin={ORIGIN} />
        {!isRunning && <Button variant="quiet" icon={<XGlyph />} aria-label="Close output" onClick={onClose} />}
      </div>
      {state.status === 'error' && (
        <div className="px-3 pb-2 text-body wrap-anywhere">
          {state.message}
          <ErrorActions origin={ORIGIN} message={state.message} />
        </div>
      )}
      {state.status === 'done' && (
        <ChatClamp maxHeight={TALLEST_PX}>
          <pre className="whitespace-pre-wrap px-3 pb-2 font-mono text-code wrap-anywhere">
            {state.result.stdout}
            {state.result.stderr && <span className="text-destructive-ink">{state.result.stderr}</span>}
            {!state.result.stdout && !state.result.stderr && '(no output)'}
          </pre>
        </ChatClamp>
      )}
    </section>
  )
}
