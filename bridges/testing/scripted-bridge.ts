type MethodTable = Readonly<Record<string, { readonly ask: string } | { readonly listen: string }>>

type NamesOf<Table, Kind> = { [Name in keyof Table]: Table[Name] extends Kind ? Name : never }[keyof Table]

/** How asks are answered: at once, with a promise that the test settles later, or by throwing. */
export type Script<Bridge> = {
  -readonly [Name in keyof Bridge]?: Bridge[Name] extends (...args: infer Args) => Promise<infer Answer>
    ? (...args: Args) => Answer | Promise<Answer>
    : never
}

interface ScriptedBridge<Table, Bridge> {
  /** What the page gets. */
  readonly bridge: Bridge
  /** It can be changed at any time. An ask without a line in it is answered null. */
  readonly script: Script<Bridge>
  /** Every ask so far: the method's name, then its arguments. */
  readonly asks: unknown[][]
  /** Sends an event to the listeners that were given to this method. */
  send(method: NamesOf<Table, { listen: string }>, payload?: unknown): void
}

/** A bridge with no desktop process behind it, made from the same table of methods as the real one. */
export function scriptedBridge<Table extends MethodTable, Bridge>(
  methods: Table,
  script: Script<Bridge>,
): ScriptedBridge<Table, Bridge> {
  const asks: unknown[][] = []
  const listeners = new Set<{ method: string; hear(payload: unknown): void }>()

  const asking =
    (method: string) =>
    async (...args: unknown[]) => {
      asks.push([method, ...args])
      const answer = script[method as keyof Bridge] as ((...args: unknown[]) => unknown) | undefined
      // A copy, as across the real channel: no two answers share an object.
      return structuredClone((await answer?.(...args)) ?? null)
    }
  const listening = (method: string) => (hear: (payload: unknown) => void) => {
    const listener = { method, hear }
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  const members = Object.entries(methods).map(([name, method]) => [name, ('ask' in method ? asking : listening)(name)])

  return {
    bridge: Object.fromEntries(members),
    script,
    asks,
    send(method, payload) {
      for (const listener of [...listeners]) if (listener.method === method) listener.hear(payload)
    },
  }
}
