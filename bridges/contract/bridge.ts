// How a bridge's object follows from its channels. An ask is declared as a function (its arguments and its
// answer), an event as the list of its payload.

/** A bridge's methods, each naming the one channel that it asks or listens to. */
export type Methods<Asks, Events> = Readonly<
  Record<string, { readonly ask: keyof Asks } | { readonly listen: keyof Events; readonly payload?: true }>
>

type Asking<Ask> = Ask extends (...args: infer Args) => infer Answer ? (...args: Args) => Promise<Answer> : never

type Listening<Payload> = Payload extends [infer Value]
  ? (listener: (payload: Value) => void) => () => void
  : (listener: () => void) => void

/** The object that a page finds. Only a listener that takes a payload can be removed again. */
export type BridgeOf<Table, Asks, Events> = {
  readonly [Name in keyof Table]: Table[Name] extends { readonly ask: infer Ask extends keyof Asks }
    ? Asking<Asks[Ask]>
    : Table[Name] extends { readonly listen: infer Event extends keyof Events }
      ? Listening<Events[Event]>
      : never
}
