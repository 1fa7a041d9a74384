/*
 * Makes a `Control` whose methods send their name and parameters elsewhere and unpack the answer.
 * `controlClient` leaves the transport to `send`; `connectControl` supplies one that posts JSON to
 * the control host, found from the web address.
 */
import { originOf } from '../hosts'
import type { Control, ControlAnswer, ControlCall } from './contract'

export function controlClient(send: (call: ControlCall) => Promise<ControlAnswer>): Control {
  // The cast is a promise to the compiler only: nothing checks at run time that the answer has the
  // method's type.
  const remote = <Name extends keyof Control>(name: Name) =>
    (async (...parameters: unknown[]) => {
      const answer = await send({ name, parameters })
      // The `error` key alone decides. A method without a result travels as `{}`, since JSON drops
      // undefined, and resolves to undefined here.
      if ('error' in answer) throw new Error(`The local platform refused ${name}: ${answer.error}`)
      return answer.value
    }) as Control[Name]
  return {
    addFault: remote('addFault'),
    clearFaults: remote('clearFaults'),
    release: remote('release'),
    requests: remote('requests'),
    clearRequests: remote('clearRequests'),
    setLives: remote('setLives'),
    allowRedirect: remote('allowRedirect'),
    reset: remote('reset'),
    mails: remote('mails'),
    sql: remote('sql'),
    session: remote('session'),
    addPerson: remote('addPerson'),
    changeApp: remote('changeApp'),
  }
}

/** The control of a platform that somebody else started, such as that of `./start`. */
export function connectControl(settings: { readonly web: string }, send: typeof fetch): Control {
  // The HTTP status is not looked at, because a refusal has its `error` in the body. Values pass
  // through JSON, so a `Date` would arrive as a string.
  return controlClient(async (call) => {
    const answer = await send(originOf('control', settings.web), { method: 'POST', body: JSON.stringify(call) })
    return (await answer.json()) as ControlAnswer
  })
}
