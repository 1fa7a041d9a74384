/** The messages that one side understands: by name, what each carries and what it answers. */
type Messages<Table> = { readonly [Name in keyof Table]: (content: never) => unknown }

export type ContentOf<Message> = Message extends (content: infer Content) => unknown ? Content : never
export type AnswerOf<Message> = Message extends (content: never) => infer Answer ? Answer : never

export type Handlers<Table> = {
  readonly [Name in keyof Table]: (
    content: ContentOf<Table[Name]>,
  ) => AnswerOf<Table[Name]> | Promise<AnswerOf<Table[Name]>>
}

interface Line {
  readonly name?: string
  readonly content?: unknown
  /** Set when an answer is wanted. */
  readonly ask?: number
  readonly answers?: number
  readonly error?: string
}

interface PendingAsk {
  resolve(answer: never): void
  reject(error: Error): void
}

export const messageOf = (error: unknown): string =>
  typeof error === 'object' && error !== null && 'message' in error ? String(error.message) : String(error)

function parse(text: string): Line | null {
  try {
    const line: unknown = JSON.parse(text)
    return typeof line === 'object' ? line : null
  } catch {
    // The caller reports it, with the other lines that mean nothing.
    return null
  }
}

/** One end of the wire: lines of JSON, each a message or the answer to one. It runs in Node and in GJS alike. */
export class Peer<Theirs extends Messages<Theirs>, Ours extends Messages<Ours>> {
  readonly #write: (line: string) => void
  readonly #handlers: ReadonlyMap<string, (content: never) => unknown>
  readonly #report: (problem: string) => void
  readonly #pending = new Map<number, PendingAsk>()
  #lastAsk = 0
  #ended: Error | null = null

  constructor(write: (line: string) => void, handlers: Handlers<Ours>, report: (problem: string) => void) {
    this.#write = write
    this.#handlers = new Map(Object.entries(handlers))
    this.#report = report
  }

  get pendingAsks(): number {
    return this.#pending.size
  }

  tell<Name extends keyof Theirs & string>(name: Name, content: ContentOf<Theirs[Name]>): void {
    this.#send({ name, content })
  }

  ask<Name extends keyof Theirs & string>(
    name: Name,
    content: ContentOf<Theirs[Name]>,
  ): Promise<AnswerOf<Theirs[Name]>> {
    return new Promise((resolve, reject) => {
      if (this.#ended) throw this.#ended
      const ask = ++this.#lastAsk
      this.#send({ name, content, ask })
      this.#pending.set(ask, { resolve, reject })
    })
  }

  /** Never throws: a line that means nothing, or whose handler fails, is reported and harms no other. */
  receive(text: string): void {
    if (this.#ended) return
    const line = parse(text)
    const handler = this.#handlers.get(line?.name ?? '')
    if (line?.answers !== undefined) this.#settle(line.answers, line)
    else if (line && handler) void this.#handle(line, handler)
    // Without its text, which may hold a secret.
    else this.#report(`dropped a line of ${text.length} characters that is no message`)
  }

  /** The other side is gone: what was asked fails, and nothing more is sent or heard. */
  end(reason: Error): void {
    this.#ended = reason
    for (const { reject } of this.#pending.values()) reject(reason)
    this.#pending.clear()
  }

  #settle(ask: number, { content, error }: Line): void {
    const pending = this.#pending.get(ask)
    this.#pending.delete(ask)
    if (error === undefined) pending?.resolve(content as never)
    else pending?.reject(new Error(error))
  }

  async #handle({ name, content, ask }: Line, handler: (content: never) => unknown): Promise<void> {
    try {
      const answer = await handler(content as never)
      if (ask !== undefined) this.#send({ answers: ask, content: answer })
    } catch (error) {
      if (ask !== undefined) this.#send({ answers: ask, error: messageOf(error) })
      else if (!this.#ended) this.#report(`${name} failed: ${messageOf(error)}`)
    }
  }

  #send(line: Line): void {
    if (!this.#ended) this.#write(JSON.stringify(line))
  }
}
