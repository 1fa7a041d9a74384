import { globalSlot } from '@quendal/kit/global-slot'

// The page engine opens six connections to a host, and gives each POST one of its own, also over HTTP/2. Every answer
// that streams in holds one. So while six do, nothing else could be sent: no seventh message, and no Stop.

const CONNECTIONS = 6
const ROOM_WAIT_MS = 1000

/** An answer that streams in. */
export interface HeldConnection {
  /** The person has stopped it, so that what still comes is not wanted. */
  isUnwanted(): boolean
  /** It is joined again when it was dropped. */
  readonly comesBack: boolean
  drop(): void
}

const heldConnections = () => globalSlot<Set<HeldConnection>>('quendal.intelligence.held-connections', () => new Set())

export async function whileHeld<Result>(connection: HeldConnection, work: () => Promise<Result>): Promise<Result> {
  const held = heldConnections()
  held.add(connection)
  try {
    return await work()
  } finally {
    held.delete(connection)
  }
}

/** Sends a short request. When it has to wait for a connection, the answer that is read for longest gives up its own. */
export async function withRoom<Result>(send: () => Promise<Result>): Promise<Result> {
  const makeRoom = setInterval(() => {
    const held = [...heldConnections()]
    if (held.length < CONNECTIONS) return
    const given = held.find((connection) => connection.isUnwanted()) ?? held.find(({ comesBack }) => comesBack)
    given?.drop()
  }, ROOM_WAIT_MS)
  try {
    return await send()
  } finally {
    clearInterval(makeRoom)
  }
}
