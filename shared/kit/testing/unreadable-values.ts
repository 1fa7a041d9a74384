/**
 * Gathers values on which code fails that reads, prints or walks whatever it gets: some throw once
 * they are touched, others lead back to themselves or ever deeper.
 */
function circleOfErrors(): object {
  const first: Record<string, unknown> = { name: 'DatabaseError' }
  const second = { name: 'DatabaseError', error: first, cause: first }
  return Object.assign(first, { error: second, cause: second })
}

function listInItself(): object {
  const list: unknown[] = []
  list.push(list)
  return { list }
}

function refuse(): never {
  throw new Error('Not to be read')
}

/**
 * Each read of `error` makes a new record, so remembering those already visited doesn't end the
 * walk, as it does for a circle. Only a limit does.
 */
const endless = (): object => ({
  get error() {
    return endless()
  },
})

/** Values that make a careless reader throw, or never end. */
export const UNREADABLE_VALUES: readonly { readonly what: string; readonly value: unknown }[] = [
  { what: 'a symbol', value: Symbol('odd') },
  { what: 'a big integer in a record', value: { count: 10n } },
  { what: 'a record without a prototype', value: Object.create(null) },
  { what: 'a record that refuses to become JSON', value: { toJSON: refuse, toString: refuse } },
  { what: 'a record whose fields throw', value: new Proxy({}, { get: refuse, ownKeys: refuse }) },
  { what: 'errors that name each other', value: circleOfErrors() },
  { what: 'a list inside itself', value: listInItself() },
  { what: 'a chain of errors without end', value: endless() },
]
