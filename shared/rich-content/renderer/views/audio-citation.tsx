/*
 * Draws a button for a moment of a recording and, when pressed, sends that moment to the page's
 * players. The times and the session are read from the metadata, with the surrounding session as
 * the fallback. A request is built only when there is a player, a session and a start of zero or
 * more; without one the button is disabled.
 */
import { Button } from '@quendal/design-system/control-button'
import { Volume2Glyph } from '@quendal/icons/glyphs'
import { formatDurationSeconds } from '@quendal/kit/format-time'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { requestAudioSeek, useAudioSession, useHasAudioPlayer } from './audio-seek'

export interface AudioCitationProps {
  /** The words that were said. */
  content?: string
  metadata?: Readonly<Record<string, unknown>>
}

/** The seconds that a text begins with. */
function secondsIn(metadata: unknown, name: string): number | undefined {
  // '3675 s' gives 3675, which `clock` writes as 1:01:15. Text without a leading number gives NaN,
  // and so undefined.
  const seconds = Number.parseFloat(textFieldOf(metadata, name))
  return Number.isFinite(seconds) ? seconds : undefined
}

const clock = (seconds: number): string => formatDurationSeconds(seconds, { style: 'clock' })

/** Names a moment of a recording, which the page's player plays from there. */
export function AudioCitationBlock({ content = '', metadata }: AudioCitationProps) {
  const around = useAudioSession()
  const hasPlayer = useHasAudioPlayer()
  const session = textFieldOf(metadata, 'session') || around
  const given = secondsIn(metadata, 'start')
  // Zero is a valid start, hence the comparisons with undefined here and below; '-1' is dropped,
  // which leaves no request.
  const start = given !== undefined && given >= 0 ? given : undefined
  const end = secondsIn(metadata, 'end')
  const request =
    hasPlayer && session && start !== undefined
      ? {
          sessionId: session,
          sessionSeconds: start,
          ...(end !== undefined && { endSeconds: end }),
          autoplay: true as const,
        }
      : undefined
  const until = end === undefined ? '' : `–${clock(end)}`
  return (
    <Button
      variant="quiet"
      icon={<Volume2Glyph />}
      disabled={!request}
      title={request ? `Play audio from ${clock(request.sessionSeconds)}${until}` : 'Audio reference'}
      onClick={() => request && requestAudioSeek(request)}
    >
      {content.trim() && <span className="truncate">{content.trim()}</span>}
      {start !== undefined && <span className="font-mono tabular-nums">{clock(start)}</span>}
    </Button>
  )
}

export default AudioCitationBlock
