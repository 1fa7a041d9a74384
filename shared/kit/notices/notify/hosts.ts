import { notifyState } from './state'
import type { ToastHost } from './types'

/** Lets the host draw every later notice that it has a method for. Answers the function that takes it away again. */
export function registerToast(host: ToastHost): () => void {
  const { hosts } = notifyState()
  hosts.push(host)
  let registered = true
  return () => {
    if (registered) hosts.splice(hosts.lastIndexOf(host), 1)
    registered = false
  }
}

export function someHostHas(method: keyof ToastHost): boolean {
  return notifyState().hosts.some((host) => typeof host[method] === 'function')
}

type HostMethod<Name extends keyof ToastHost> = (...args: Parameters<Required<ToastHost>[Name]>) => unknown

/** The method of the newest host that has it. A host that calls the toast from inside its own method is passed over. */
export function hostMethod<Name extends keyof ToastHost>(name: Name): HostMethod<Name> | undefined {
  const { hosts, active } = notifyState()
  const host = hosts.findLast((each) => !active.has(each) && typeof each[name] === 'function')
  if (!host) return undefined
  return (...args) => {
    active.add(host)
    try {
      return (host[name] as HostMethod<Name>).apply(host, args)
    } finally {
      active.delete(host)
    }
  }
}
