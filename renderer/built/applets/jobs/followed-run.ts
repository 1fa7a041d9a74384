import type { AppletError, JobRunEvent } from '@quendal/applets/contract'
import type { RunStreamEnvelope } from '@quendal/intelligence/streams'
import { textOf } from '@quendal/kit/unknown-value'
import type { RunVoice } from './run-events'
import { STREAM_CLOSED, translateRunStream } from './run-translator'

const ends = (event: JobRunEvent) =>
  event.type === 'error' || (event.type === 'status' && ['completed', 'waiting_input'].includes(event.status))

/** The run goes on at the server. Whoever shows it asks for it again. */
export function streamEnded(how: 'closed' | 'dropped', diagnostic?: string): AppletError {
  const message = `The connection ${how} before the run finished. It keeps running on the server; rejoin to follow it.`
  return { code: 'stream_ended', message, retryable: true, ...(diagnostic && { diagnostic }) }
}

/** Tells applets what one stream of a run brings. */
export class FollowedRun {
  readonly #translate = translateRunStream()
  /** What comes before anybody knows the run's id. */
  readonly #early: JobRunEvent[] = []
  #voice: RunVoice | undefined
  #hasFinished = false
  #hasText = false

  get hasFinished(): boolean {
    return this.#hasFinished
  }

  get hasText(): boolean {
    return this.#hasText
  }

  readonly take = (envelope: RunStreamEnvelope): void => {
    for (const event of this.#translate(envelope)) this.tell(event)
  }

  tell(event: JobRunEvent): void {
    this.#hasFinished ||= ends(event)
    this.#hasText ||= event.type === 'text' && event.delta.trim() !== ''
    if (this.#voice) this.#voice.tell(event)
    else this.#early.push(event)
  }

  speakAs(voice: RunVoice): void {
    this.#voice = voice
    for (const event of this.#early.splice(0)) voice.tell(event)
  }

  /** Nothing more comes. A run that has not finished is lost for now. */
  close(lost?: AppletError): void {
    if (this.#hasFinished) return
    this.take(STREAM_CLOSED)
    if (lost && !this.#hasFinished) this.tell({ type: 'error', error: lost })
  }

  /** Closes when the engine has no more of the run. */
  async closeAfter(result: Promise<{ readonly errorKind: string | null; readonly error: string | null }>) {
    const { errorKind, error } = await result.catch((failure: unknown) => ({
      errorKind: 'failed',
      error: textOf(failure),
    }))
    this.close(streamEnded('closed', errorKind ? `${errorKind}: ${error}` : undefined))
  }
}
