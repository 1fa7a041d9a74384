// The functions in this folder run in framed pages. They travel there as text, so they can use nothing but their
// arguments: no import, no constant of their module.

/** A call of the function, as the text of a script element. The arguments are JSON or such functions themselves. */
export function scriptText<Args extends readonly unknown[]>(run: (...args: Args) => void, ...args: Args): string {
  const written = args.map((arg) => (typeof arg === 'function' ? `(${arg})` : JSON.stringify(arg)))
  // Either would end the element's script early, or keep it from ending.
  return `(${run})(${written.join(', ')})`.replaceAll(/<(?=\/?script|!--)/gi, '\\x3C')
}

export const scriptElement = (marker: string, text: string): string => `<script ${marker}="1">${text}</script>`
