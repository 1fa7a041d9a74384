import type { JobRunView } from '../../contract'
import { Kind } from '../embeds/kind'
import { StandIn } from '../embeds/stand-in'
import { useFrame } from '../frame/context'
import { RunQuestion } from '../layouts/run-question'

/** A run as the page around draws it, or its bare outcome. */
export function JobRunFace({ view }: { readonly view: JobRunView }) {
  const { renderRun } = useFrame()
  if (renderRun) return renderRun(view)
  const { result, text, error } = view
  return (
    <StandIn what="run" className="flex flex-col gap-2">
      <span>This app's host has no live-run renderer</span>
      {result ? <Kind kind={result.__kind} value={result} /> : text && <p className="whitespace-pre-wrap">{text}</p>}
      {error && <span role="alert">{error.message}</span>}
      <RunQuestion view={view} />
    </StandIn>
  )
}
