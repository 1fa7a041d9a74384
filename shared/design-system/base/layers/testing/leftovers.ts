import { onTestFinished } from 'vitest'

interface Listener {
  readonly target: EventTarget
  readonly type: string
  readonly listener: unknown
  readonly capture: boolean
  readonly signal?: AbortSignal
}

/** From now on, counts what is started and not ended. Listeners are those on what outlives an overlay. */
export function watchLeftovers() {
  let listeners: Listener[] = []
  const observers = new Set<object>()
  const timers = new Set<unknown>()

  const { addEventListener, removeEventListener } = EventTarget.prototype
  const forget = (target: EventTarget, type: string, listener: unknown, options?: boolean | EventListenerOptions) => {
    const capture = typeof options === 'object' ? options.capture === true : options === true
    listeners = listeners.filter(
      (at) => !(at.target === target && at.type === type && at.listener === listener && at.capture === capture),
    )
    return capture
  }
  // Replaced by hand: a spy would keep every argument, and with them every closed overlay.
  const replace = <Owner extends object>(owner: Owner, methods: Partial<Owner>) => {
    const before = Object.fromEntries(Object.keys(methods).map((name) => [name, Reflect.get(owner, name)]))
    Object.assign(owner, methods)
    onTestFinished(() => void Object.assign(owner, before))
  }
  replace(EventTarget.prototype, {
    addEventListener(this: EventTarget | undefined, type, listener, options) {
      const target = this ?? window
      const capture = forget(target, type, listener, options)
      const { signal, once } = typeof options === 'object' ? options : ({} as AddEventListenerOptions)
      const lasts = !(target instanceof Element) || target === document.body
      if (lasts && !once) listeners.push({ target, type, listener, capture, signal })
      addEventListener.call(target, type, listener, options)
    },
    removeEventListener(this: EventTarget | undefined, type, listener, options) {
      forget(this ?? window, type, listener, options)
      removeEventListener.call(this ?? window, type, listener, options)
    },
  })

  for (const { prototype } of [MutationObserver, ResizeObserver, IntersectionObserver]) {
    const [observe, disconnect, unobserve] = ['observe', 'disconnect', 'unobserve'].map((name) =>
      Reflect.get(prototype, name),
    )
    const noting = (method: () => void, watching: boolean) =>
      function (this: object, ...given: []) {
        if (watching) observers.add(this)
        else observers.delete(this)
        method.apply(this, given)
      }
    replace<object>(prototype, {
      observe: noting(observe, true),
      disconnect: noting(disconnect, false),
      ...(unobserve && { unobserve: noting(unobserve, false) }),
    })
  }

  const { setTimeout: start, clearTimeout: stop } = window
  replace<object>(window, {
    setTimeout(run: () => void, ms?: number) {
      const id = start(() => {
        timers.delete(id)
        run()
      }, ms)
      timers.add(id)
      return id
    },
    clearTimeout(id: number) {
      timers.delete(id)
      stop(id)
    },
  })

  const elementsBefore = document.querySelectorAll('body *').length
  return {
    listeners: () => listeners.filter(({ signal }) => !signal?.aborted).length,
    observers: () => observers.size,
    timers: () => timers.size,
    elements: () => document.querySelectorAll('body *').length - elementsBefore,
    /** Waits without counting as a timer. */
    pause: (ms = 0) => new Promise((resolve) => start(resolve, ms)),
  }
}
