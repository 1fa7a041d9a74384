/*
 * Puts two buses behind one interface. Reads and subscriptions in the page scope go to the outer
 * bus, those in other scopes to the inner one, while a publish goes to the inner bus and, when the
 * name is shared, on to the outer page scope.
 */
import { isShared, PAGE_SCOPE, type PageBus } from './page-bus'

/** The bus of a page inside another one: scopes of its own, and the values of the whole page in common. */
export function nestPageBus(outer: PageBus, inner: PageBus): PageBus {
  const busOf = (scope: string) => (scope === PAGE_SCOPE ? outer : inner)
  const ownEntries = () => inner.entries().filter(([scope]) => scope !== PAGE_SCOPE)

  for (const [scope, name, value] of inner.entries()) {
    // The outer value wins: inner page values only fill gaps, before anybody can listen here.
    if (scope === PAGE_SCOPE && outer.read(scope, name) === undefined) outer.publish(scope, name, value)
  }
  return {
    read: (scope, name) => busOf(scope).read(scope, name),
    publish(scope, name, value) {
      inner.publish(scope, name, value)
      if (isShared(scope, name)) outer.publish(PAGE_SCOPE, name, value)
    },
    subscribe: (scope, name, listener) => busOf(scope).subscribe(scope, name, listener),
    listen(listener) {
      const leaveOuter = outer.listen((scope, name) => scope === PAGE_SCOPE && listener(scope, name))
      // A shared publish also changes the inner bus's own page scope. Without this filter,
      // listeners would hear `page/row` twice.
      const leaveInner = inner.listen((scope, name) => scope !== PAGE_SCOPE && listener(scope, name))
      return () => {
        leaveOuter()
        leaveInner()
      }
    },
    entries: () => [...ownEntries(), ...outer.entries().filter(([scope]) => scope === PAGE_SCOPE)],
  }
}
