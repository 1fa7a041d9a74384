// What the page's own clients send requests with. Stored code runs in the same page, where one line would put a function
// of its own in the place of `fetch` and be handed the person's token by the next request.
//
// This is a gate against colleagues' slips and simple theft, and no sandbox: code in the page still shares all of its
// objects, and somebody who means it finds one that is not listed here. What keeps hostile code out is who may save it.

/** With all that they and their prototypes have. */
export const PAGE_BUILTINS = [
  'Array',
  'Headers',
  'JSON',
  'Object',
  'Promise',
  'RegExp',
  'Request',
  'Response',
  'String',
  'URL',
  'URLSearchParams',
  'WeakMap',
  'WebSocket',
  'atob',
  'fetch',
] as const

/** Every object has these, and many libraries set their own on things that inherit from the ones above. */
const LEFT_ALONE: readonly PropertyKey[] = ['constructor', 'toString', 'toLocaleString', 'valueOf']

function keepMembers(owner: object): void {
  for (const name of Reflect.ownKeys(owner)) {
    const { configurable, writable } = Object.getOwnPropertyDescriptor(owner, name) ?? {}
    if (!configurable || LEFT_ALONE.includes(name)) continue
    Object.defineProperty(owner, name, { configurable: false, ...(writable && { writable: false }) })
  }
}

/**
 * Keeps them for good as they are now. A page calls it at its start, before it runs stored code and after it has put
 * its own `fetch` in place.
 */
export function keepPageBuiltins(): void {
  const values = PAGE_BUILTINS.map((name): unknown => Reflect.get(globalThis, name))
  const prototypes = values.map((value) => typeof value === 'function' && value.prototype)
  // Spreading and destructuring go through these, which have no names of their own.
  const iterators = [[], new Headers(), new Map(), ''].map((one) => Object.getPrototypeOf(one[Symbol.iterator]()))
  for (const owner of [...values, ...prototypes, ...iterators]) {
    // All objects inherit from it, so nothing could set a member of its own any more.
    if (owner && owner !== Object.prototype) keepMembers(owner)
  }
  // It makes the lists that `map` and `filter` answer, of a request's headers too.
  Object.defineProperty(Array.prototype, 'constructor', { configurable: false, writable: false })
  for (const name of PAGE_BUILTINS) {
    Object.defineProperty(globalThis, name, {
      value: Reflect.get(globalThis, name),
      configurable: false,
      writable: false,
    })
  }
}
