import { unparsable } from '../errors'
import type { Field } from './tree'

const QUOTED = /"(?:[^"\\]|\\.)*"/sy
const WORD = /[\p{L}\p{N}_$ ]+(?:-(?!>)[\p{L}\p{N}_$ ]+)*/uy
/** Walks through the text of one parameter. Whatever does not fit is refused with the whole text. */
export class Scanner {
  #at = 0

  constructor(
    private readonly what: string,
    private readonly text: string,
  ) {}

  /** Reads the whole text, or refuses it. */
  whole<T>(read: (scanner: Scanner) => T): T {
    const value = read(this)
    return this.#at === this.text.length ? value : this.fail()
  }

  /** Steps over a text or a sticky pattern, when it comes next. */
  take(expected: string | RegExp): string | undefined {
    let found: string | undefined
    if (typeof expected === 'string') {
      found = this.text.startsWith(expected, this.#at) ? expected : undefined
    } else {
      expected.lastIndex = this.#at
      found = expected.exec(this.text)?.[0]
    }
    this.#at += found?.length ?? 0
    return found
  }

  need(expected: string | RegExp): string {
    return this.take(expected) ?? this.fail()
  }

  list<T>(read: () => T, separator = ','): T[] {
    const items = [read()]
    while (this.take(separator)) items.push(read())
    return items
  }

  quoted(): string | undefined {
    return this.take(QUOTED)?.slice(1, -1).replace(/\\(.)/gs, '$1')
  }

  name(): string {
    const name = this.quoted() ?? this.need(WORD).trim()
    // A name may come to stand in the statement, which this character would end.
    return name.includes('\0') ? this.fail() : name
  }

  field(column = this.name()): Field {
    const path: Field['path'][number][] = []
    for (let arrow = this.take(/->>?/y); arrow; arrow = this.take(/->>?/y)) {
      path.push({ arrow: arrow === '->' ? '->' : '->>', key: this.take(/-\d+/y) ?? this.name() })
    }
    return { column, path }
  }

  fail(): never {
    throw unparsable(this.what, this.text)
  }
}
