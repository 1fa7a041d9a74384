/** Runs a method of a request in the caller's place. `run` is the real method; `target` the real request. */
type Interception = (method: string, args: unknown[], run: (args: unknown[]) => unknown, target: object) => unknown

/**
 * Wraps a request so that every call of its methods goes through `intercept`. What these methods return is wrapped in
 * the same way, so that this holds for the whole chain.
 */
export function intercepted<Request extends object>(request: Request, intercept: Interception): Request {
  const wrapper: Request = new Proxy(request, {
    get(target, key) {
      const member: unknown = Reflect.get(target, key)
      if (typeof member !== 'function') return member
      const run = (args: unknown[]) => Reflect.apply(member, target, args)
      return (...args: unknown[]) => {
        const result = intercept(String(key), args, run, target)
        if (result === target) return wrapper
        // `then` returns the caller's own promise, which is not a request.
        return key !== 'then' && typeof result === 'object' && result !== null ? intercepted(result, intercept) : result
      }
    },
  })
  return wrapper
}
