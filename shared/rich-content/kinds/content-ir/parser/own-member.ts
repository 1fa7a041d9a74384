/** Sets a member under a name that came from outside. A plain assignment to `__proto__` would set no member. */
export function setOwnMember(object: object, name: string, value: unknown): void {
  if (name in object)
    Object.defineProperty(object, name, { value, configurable: true, enumerable: true, writable: true })
  else (object as Record<string, unknown>)[name] = value
}
