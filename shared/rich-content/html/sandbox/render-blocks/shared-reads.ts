import { tellEach } from '@quendal/kit/listeners'
import { useEffect, useState } from 'react'

const READ_LIFE_MS = 30_000

type Reader<Answer> = (key: string) => Promise<Answer>

interface Read<Answer> {
  readonly answer: Promise<Answer>
  settled?: Answer
  timer?: ReturnType<typeof setTimeout>
}

interface ReadListener {
  readonly key: string
  /** `isOthers`: what was read may be another person's. */
  readonly readAgain: (isOthers: boolean) => void
}

/** The answers that all holes of the page share for a short while. What fails is asked for again. */
export class SharedReads<Answer> {
  readonly #reads = new Map<Reader<Answer>, Map<string, Read<Answer>>>()
  readonly #listeners = new Set<ReadListener>()

  constructor(private readonly isKept: (answer: Answer) => boolean) {}

  /** The answer, if there is one already. */
  settled(reader: Reader<Answer>, key: string): Answer | undefined {
    return this.#reads.get(reader)?.get(key)?.settled
  }

  read(reader: Reader<Answer>, key: string): Promise<Answer> {
    const ofReader = this.#reads.get(reader) ?? new Map<string, Read<Answer>>()
    const known = ofReader.get(key)
    if (known) return known.answer
    const read: Read<Answer> = { answer: Promise.try(reader, key) }
    this.#reads.set(reader, ofReader)
    ofReader.set(key, read)

    const drop = () => {
      clearTimeout(read.timer)
      if (ofReader.get(key) === read) ofReader.delete(key)
      if (ofReader.size === 0 && this.#reads.get(reader) === ofReader) this.#reads.delete(reader)
    }
    const expireLater = () => {
      clearTimeout(read.timer)
      // A read that was forgotten meanwhile began before a change, and counts no more.
      if (ofReader.get(key) === read) read.timer = setTimeout(drop, READ_LIFE_MS)
    }
    expireLater()
    read.answer.then((answer) => {
      if (!this.isKept(answer)) return drop()
      read.settled = answer
      expireLater()
    }, drop)
    return read.answer
  }

  /** Something has changed under this key, so whoever shows it reads it again. */
  change(key: string): void {
    for (const ofReader of this.#reads.values()) {
      clearTimeout(ofReader.get(key)?.timer)
      ofReader.delete(key)
    }
    this.#tell((listener) => listener.key === key && listener.readAgain(false))
  }

  /** Forgets all answers. `isOthers` also has them taken away from where they are shown. */
  forget({ isOthers = false } = {}): void {
    for (const ofReader of this.#reads.values()) {
      for (const { timer } of ofReader.values()) clearTimeout(timer)
      ofReader.clear()
    }
    this.#reads.clear()
    if (isOthers) this.#tell((listener) => listener.readAgain(true))
  }

  listen(listener: ReadListener): () => void {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  #tell(tell: (listener: ReadListener) => void): void {
    tellEach(this.#listeners, '[rich-content] a block in a frame could not be read again', tell)
  }
}

/** The answer; nothing until there is one. While it is read again, the last one stays. */
export function useSharedRead<Answer>(
  reads: SharedReads<Answer>,
  reader: Reader<Answer> | undefined,
  key: string | undefined,
  answerOfFailure: (failure: unknown) => Answer,
): Answer | undefined {
  const canRead = reader !== undefined && key !== undefined
  const [answer, setAnswer] = useState(() => (canRead ? reads.settled(reader, key) : undefined))
  useEffect(() => {
    if (!canRead) return
    let latest: Promise<Answer> | undefined
    const read = () => {
      const asked = reads.read(reader, key)
      latest = asked
      const show = (next: Answer) => {
        if (latest === asked) setAnswer(() => next)
      }
      asked.then(show, (failure: unknown) => show(answerOfFailure(failure)))
    }
    read()
    const stop = reads.listen({
      key,
      readAgain(isOthers) {
        if (isOthers) setAnswer(undefined)
        read()
      },
    })
    return () => {
      latest = undefined
      stop()
    }
  }, [reads, canRead, reader, key, answerOfFailure])
  return answer
}
