import { quietAnswer, quietGates } from './gate'
import { quietReaderOf } from './reader'
import { targetOf } from './request'
import { refuseAnonSignedInReadInTests } from './test-run-guard'

/** A fetch that passes the gate first. Without `inner` it sends through whatever the global `fetch` is at the time. */
export function quietGatedFetch(inner?: typeof fetch): typeof fetch {
  return async (input, init) => {
    const target = targetOf(input)
    if (quietGates(target)) return quietAnswer(quietReaderOf(target, init))
    refuseAnonSignedInReadInTests(target, input, init)
    return (inner ?? fetch)(input, init)
  }
}
