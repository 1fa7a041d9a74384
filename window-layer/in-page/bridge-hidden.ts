// The bridge's half in the world that the page cannot see. The application's bridge script runs right after it.
import type { BridgeWorld } from '../port/bridge-world'
import type { FromBridge } from '../wire/bridge'
import type { WorldCalls } from '../wire/in-page'
import { OWN_SCHEME } from '../wire/own-scheme'
import { asNoPress } from './as-no-press'
import { report } from './report'
import { linkWorlds, type ToHiddenWorld, type ToPageWorld } from './world-link'

/** A page that floods its channel queues up in its own process, and not in front of every other window. */
const MOST_ON_THEIR_WAY = 16

const exposed = new Set<string>()
const asks = new Set<string>()
const events = new Set<string>()
let onTheirWay = 0
let queued: FromBridge[] = []
/** The front of the queue, last first: `shift` is slow on a long array. */
let next: FromBridge[] = []

function postQueued(): void {
  while (onTheirWay < MOST_ON_THEIR_WAY) {
    if (next.length === 0) [next, queued] = [queued.reverse(), []]
    const message = next.pop()
    if (!message) return
    onTheirWay++
    void report({ about: 'bridge', message }).finally(() => {
      onTheirWay--
      postQueued()
    })
  }
}

function post(message: FromBridge): void {
  queued.push(message)
  postQueued()
}

function startBridge(): void {
  // The other half lives among the page's scripts, so what it sends is checked here.
  const toPage = linkWorlds<ToPageWorld, ToHiddenWorld>('hidden', ({ channel, args, ask }) => {
    if (asks.has(channel)) post({ channel, args, ask: String(ask) })
  })

  const bridgeWorld: BridgeWorld = {
    scheme: location.protocol === `${OWN_SCHEME}:` ? 'file:' : location.protocol,
    expose(name, methods) {
      if (exposed.has(name)) return
      exposed.add(name)
      for (const method of Object.values(methods)) {
        if ('ask' in method) asks.add(method.ask)
        else events.add(method.listen)
      }
      toPage({ expose: name, methods })
    },
    tell: (channel, ...args) => post({ channel, args: args.map((value) => ({ value })) }),
  }

  const deliver: WorldCalls['deliver'] = (message) => {
    if ('answers' in message || events.has(message.channel)) asNoPress(() => toPage(message))
  }

  Object.assign(globalThis, { bridgeWorld, deliver })
}

// The engine runs all scripts again when a page writes itself anew by `document.write`. The window stays the same, and
// so does its bridge: a page that has taken the object off its window must not find another one there.
if (!('bridgeWorld' in globalThis)) startBridge()
