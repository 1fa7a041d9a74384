// Bare values on the global object: `globalSlot` could not replace them.
const FLAG = Symbol.for('@quendal/tap-target:guard')
const IMPLEMENTATION = Symbol.for('@quendal/tap-target:guard-impl')

/** What a render may ask of the guard without waiting, once that has loaded. */
interface LoadedGuard {
  classNameMisuse(className: string): string | undefined
  report(element: Element, finding: string): void
}

export const isTapTargetGuardOn = (): boolean => Reflect.get(globalThis, FLAG) === true
export const setGuardFlag = (on: boolean): void => void Reflect.set(globalThis, FLAG, on)

export const loadedGuard = (): LoadedGuard | undefined => Reflect.get(globalThis, IMPLEMENTATION)
export const registerGuard = (guard: LoadedGuard): void => void Reflect.set(globalThis, IMPLEMENTATION, guard)
