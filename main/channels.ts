import type { Asks, Events, Tells } from '@quendal/bridges/contract'
import type { Channels, Page } from '@quendal/window-layer/port'

/** One kind of page: the word before the colon in its channels' names. */
type AskGroup = 'first-screen' | 'screen' | 'strip' | 'built'

type AskOf<Group extends AskGroup> = Extract<keyof Asks, `${Group}:${string}`>
type AnswerTo<Name extends keyof Asks> = ReturnType<Asks[Name]>

/** A handler for every channel of the group. Arguments are unknown: a page can send whatever it likes. */
export type Handlers<Group extends AskGroup, Sender> = {
  readonly [Name in AskOf<Group>]: (
    sender: Sender,
    ...args: readonly unknown[]
  ) => AnswerTo<Name> | Promise<AnswerTo<Name>>
}

/** What handlers need to know of the page (its app's key, say); nothing for a page that may not use the channel. */
type SenderCheck<Sender> = (page: Page) => Sender | null | undefined

export interface Gate<Group extends AskGroup, Sender> {
  readonly group: Group
  readonly senderOf: SenderCheck<Sender>
  /** What any other page gets as its answer; null without this. A throw rejects its ask. */
  readonly refuse?: (channel: AskOf<Group>) => unknown
}

/** Registers a group's handlers behind one check of who is asking, so that no handler can forget it. */
export function handleAsks<Group extends AskGroup, Sender>(
  channels: Pick<Channels, 'handle'>,
  gate: Gate<Group, Sender>,
  handlers: NoInfer<Handlers<Group, Sender>>,
): void {
  for (const name of Object.keys(handlers) as AskOf<Group>[]) {
    channels.handle(name, (page, ...args) => {
      const sender = gate.senderOf(page)
      if (sender === null || sender === undefined) return gate.refuse?.(name) ?? null
      return handlers[name](sender, ...args)
    })
  }
}

/** Hears a message that wants no answer, from the pages that pass the check. */
export function hearTell<Sender>(
  channels: Pick<Channels, 'listen'>,
  name: keyof Tells,
  senderOf: SenderCheck<Sender>,
  listener: (sender: Sender) => void,
): void {
  channels.listen(name, (page) => {
    const sender = senderOf(page)
    if (sender !== null && sender !== undefined) listener(sender)
  })
}

export function sendEvent<Name extends keyof Events>(
  page: Pick<Page, 'send'>,
  name: Name,
  ...[payload]: Events[Name]
): void {
  page.send(name, payload)
}
