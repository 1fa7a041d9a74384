/** Runs a method of a request in the caller's place. `run` is the real method; `target` the real request. */
export type Interception = (
  method: string,
  args: unknown[],
  run: (args: unknown[]) => unknown,
  target: object,
) => unknown

/**
 * The request with every method call going through `intercept`, and so for each request further down its chain.
 * Members that are no methods read as they are.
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
        // What `then` answers is the caller's own promise, no request.
        return key !== 'then' && typeof result === 'object' && result !== null ? intercepted(result, intercept) : result
      }
    },
  })
  return wrapper
}
