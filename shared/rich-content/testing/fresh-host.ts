const SLOTS = ['host', 'host.loader', 'host.loader.announced', 'host.declined', 'host.announced']

/** Leaves the page as if nothing had been registered, announced or said. For the beginning of a test. */
export function freshHost(): void {
  for (const name of SLOTS) Reflect.deleteProperty(globalThis, Symbol.for(`quendal.rich-content.${name}`))
}
