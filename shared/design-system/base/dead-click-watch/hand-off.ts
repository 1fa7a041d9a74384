import { listenForAnswers } from './answers'

/** Puts a function before a method of the page, and answers what puts the method back as it was. */
function before<Owner extends object>(
  owner: Owner,
  name: keyof Owner & string,
  run: (on: unknown) => void,
): () => void {
  const original = Object.getOwnPropertyDescriptor(owner, name)
  const method: unknown = owner[name]
  if (typeof method !== 'function') return () => {}
  const withNote = function (this: unknown, ...args: unknown[]) {
    run(this)
    return Reflect.apply(method, this, args)
  }
  Object.defineProperty(owner, name, { configurable: true, writable: true, value: withNote })
  return () => {
    if (original) Object.defineProperty(owner, name, original)
    else delete owner[name]
  }
}

/**
 * Runs an action, and says whether it handed the press on: to another element, a window, the printer or a picker. What it
 * answers by itself at once, such as a new address, would be over before anybody watches, and counts too.
 */
export function runNotingHandOff(target: Element, run: () => unknown): { returned: unknown; handedOff: boolean } {
  if (typeof HTMLElement === 'undefined') return { returned: run(), handedOff: false }
  let handedOff = false
  const note = () => {
    handedOff = true
  }
  const restore = [
    before(HTMLElement.prototype, 'click', (element) => {
      if (element !== target) note()
    }),
    before(window, 'open', note),
    before(window, 'print', note),
    before(HTMLInputElement.prototype, 'showPicker', note),
  ]
  const endListening = listenForAnswers()
  try {
    const returned = run()
    return { returned, handedOff: endListening() || handedOff }
  } finally {
    endListening()
    for (const putBack of restore.reverse()) putBack()
  }
}
