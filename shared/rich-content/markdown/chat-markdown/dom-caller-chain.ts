const MOST_ANCESTORS = 12
const LONGEST_VALUE = 40
const LONGEST_ENTRY = 200

/** Marks the element that a chain is read from. */
export const PROBE_ATTRIBUTE = 'data-kind-at-raw-probe'

function describe(element: Element): string {
  const { id, classList } = element
  const role = element.getAttribute('role')
  const data = [...element.attributes]
    .filter(({ name }) => name.startsWith('data-') && name !== PROBE_ATTRIBUTE)
    .map(({ name, value }) => (value ? `[${name}=${value.slice(0, LONGEST_VALUE)}]` : `[${name}]`))
  const parts = [
    element.tagName.toLowerCase(),
    id && `#${id.slice(0, LONGEST_VALUE)}`,
    role && `[role=${role}]`,
    ...data,
    classList.length > 0 && `.${[...classList].slice(0, 3).join('.')}`,
  ]
  return parts.filter(Boolean).join('').slice(0, LONGEST_ENTRY)
}

/** What stands around an element, from the inside out, by which the code that drew it can be found. */
export function domCallerChain(element: Element): string[] {
  const chain: string[] = []
  for (let around = element.parentElement; around && chain.length < MOST_ANCESTORS; around = around.parentElement) {
    chain.push(describe(around))
    if (around === document.body) break
  }
  return chain
}
