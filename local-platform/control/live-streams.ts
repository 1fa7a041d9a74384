import { type StreamFaultKind, type StreamOnItsWay, spoiltStream } from './stream-faults'

/** The streams that are being read right now, so that a fault can meet them in the middle. */
export class LiveStreams {
  readonly #streams = new Set<StreamOnItsWay>()
  #release = Promise.withResolvers<'go-on' | 'cut'>()

  watch(response: Response): Response {
    if (!response.headers.get('content-type')?.includes('ndjson')) return response
    const stream: StreamOnItsWay = {
      lines: 0,
      released: () => this.#release.promise,
      onEnd: () => void this.#streams.delete(stream),
    }
    this.#streams.add(stream)
    return spoiltStream(response, stream)
  }

  spoil(fault: StreamFaultKind): void {
    for (const stream of this.#streams) stream.fault = { fault, after: stream.lines }
    // Forgotten now, since a stream that is cut never reports its end.
    this.#streams.clear()
  }

  /** Lets the silent ones go on. */
  release(): void {
    this.#release.resolve('go-on')
    this.#release = Promise.withResolvers()
  }
}
