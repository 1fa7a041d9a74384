import type { actingMarkup } from './acting-markup'

/**
 * What the page is told, in texts that look the same and do nothing. Many pages write rows straight into their markup, as in
 * `list.innerHTML = rows.map(({ name }) => '<li>' + name)`: a button that a colleague had put into a name would then take the presses
 * that are meant for those of the page. So unseen `joiners` make another name of all that would act there, and whoever hands the
 * text back, or on to another program, takes them out again. How each text of several words begins is noted in `phrases`.
 */
export function inertTexts(joiners: string, ways: ReturnType<typeof actingMarkup>, phrases: Set<string>) {
  const mostChanges = 30
  /** More are no mail that was cut, and would take for ever. */
  const mostParts = 60
  /** By so much, a longer one is known again. */
  const mostOfPhrase = 200
  /** Nothing is shown on such a screen, so the style sheet of a mail moves nothing of the page, nor does it stand there as words. */
  const forNoScreen = ` media='${joiners}'`

  /** Nothing of this is markup. */
  const asWords = (text: string) =>
    text.replaceAll(
      /<|=(?=\s*(?:["']|$))|[;{](?=[^;]*:)|["'\s/](?=(?:x-|v-|hx-|@|:)[^\s/>=]*\s*=)|(?<=["'\s/<])(?:[^\s/<>="';]+(?=\s*=)|data-[^\s/<>=;\\]*)/gi,
      `$&${joiners}`,
    )
  function inertMarkup(text: string, isPiece: boolean): string {
    // Pages go by it where a rule compares numbers.
    if (text === '<') return text
    let told = text
    let changes = 0
    let isSure = false
    // What is changed for one way may act in the others.
    for (let way = 0, changed = 0; way < changed + ways.length; ) {
      const parts: ReadonlySet<string> = new Set(ways[way % ways.length]?.(told, isPiece, isSure))
      if (parts.size > mostParts || changes > mostChanges) return asWords(text)
      const before = told
      for (const part of parts) told = told.replace(new RegExp(part, 'gis'), `$&${joiners}`)
      isSure = parts.size > 0 && told === before
      if (parts.size > 0) changed = way
      else way += 1
      changes += Math.sign(parts.size)
    }
    return told
  }

  /** A sign as JSON or markup writes it. */
  const code = /\\(?:u[\da-f]{4}|["'/\\fnrt])|&(?:#x[\da-f]+|#\d+|apos|colon|equals|gt|lt|newline|quot|sol|tab);?/gi
  /** Quotes and the like between words, of which mails are full. To read a long one twice takes noticeably longer. */
  const codedQuote = /(?<!=\s*)&(?:#39|#x27|apos|quot|gt|lt(?!;?[a-z/!]));?(?![\w-]*\s*=)/gi
  /** Many pages keep a row as JSON in an attribute. A text that ends its quotes there could give it the id of another row. */
  const codedMember = /&(?:quot|#0*34|#x0*22);?(?=\s*[:&])/gi
  const codeOrSign = new RegExp(`${code.source}|[^]`, 'gi')
  const signs: Readonly<Record<string, string>> = {
    ...{ f: '\f', n: '\n', r: '\r', t: '\t', newline: '\n', tab: '\t' },
    ...{ apos: "'", colon: ':', equals: '=', gt: '>', lt: '<', quot: '"', sol: '/' },
  }
  function signOf(written: string): string {
    const [, hex, decimal, name = ''] = /^(?:\\u|&#x)([\da-f]+)|^&#(\d+)|^[\\&]([^;]+)/i.exec(written) ?? []
    if (hex !== undefined || decimal !== undefined) return String.fromCharCode(Number(decimal ?? `0x${hex}`))
    return signs[name.toLowerCase()] ?? (name || written)
  }
  /** The same for what the page decodes, as where it keeps a list as JSON, or shows the words of a note without its looks. */
  function inertCoded(text: string, isPiece: boolean): string {
    const decoded = text.replaceAll(code, signOf)
    const told = inertMarkup(decoded, isPiece)
    if (told === decoded) return text
    let place = 0
    const coded = text.replaceAll(codeOrSign, (written) => {
      const sign = written.length > 1 ? signOf(written) : written
      const start = place
      while (told.startsWith(joiners, place) && !told.startsWith(sign, place)) place += joiners.length
      const added = told.slice(start, place)
      place += sign.length
      return added + written
    })
    return coded + told.slice(place)
  }

  const isList = (text: string) => {
    try {
      return /^\s*[[{]/.test(text) && JSON.parse(text) !== undefined
    } catch {
      return false
    }
  }
  function inertWords(text: string, isPiece: boolean): string {
    const told = inertMarkup(text, isPiece).replaceAll(codedMember, `$&${joiners}`)
    return /[\\&]/.test(text) && text.replaceAll(codedQuote, '').search(code) >= 0 ? inertCoded(told, isPiece) : told
  }
  function inertWritten(written: string, isPiece: boolean): string {
    const text = written.replaceAll(/<style(?=[\s/>])/gi, `$&${forNoScreen}`)
    if (!isList(text)) return inertWords(text, isPiece)
    // Signs between its texts would be no JSON. Pages show it as it is, too.
    return text.replaceAll(/"(?:[^"\\]|\\.)*"/g, (one) =>
      inertMarkup(inertCoded(one, isPiece), true)
        .replaceAll(codedMember, `$&${joiners}`)
        .replace(/[^"]*$/, ''),
    )
  }

  /** Pages read all of their rows again whenever one has changed, and a long mail takes some milliseconds. */
  const known = new Map<string, string>()
  const mostKnownLetters = 4_000_000
  let knownLetters = 0
  function inert(written: string, isPiece: boolean): string {
    if (!/[<=]|;[^;]*:|\{[^{}]*:|data-|\\|&#?\w/.test(written)) return written
    if (isPiece) return inertWritten(written, isPiece)
    const before = known.get(written)
    if (before !== undefined) return before
    if (knownLetters > mostKnownLetters) {
      known.clear()
      knownLetters = 0
    }
    const told = inertWritten(written, isPiece)
    known.set(written, told)
    knownLetters += written.length
    return told
  }

  /** An answer that arrives comes in pieces, and one may end what another one has begun. */
  return function inertValue<Told>(told: Told, isPiece = false): Told {
    if (typeof told === 'string') {
      if (/\S\s+\S/.test(told)) phrases.add(told.trim().slice(0, mostOfPhrase).toLowerCase())
      return inert(told, isPiece) as Told
    }
    if (Array.isArray(told)) return told.map((one) => inertValue(one, isPiece)) as Told
    if (typeof told !== 'object' || !told || Object.getPrototypeOf(told) !== Object.prototype) return told
    // Those of a document in a row are texts like all others.
    const members = Object.entries(told).map(([name, value]) => [inert(name, isPiece), inertValue(value, isPiece)])
    return Object.fromEntries(members)
  }
}
