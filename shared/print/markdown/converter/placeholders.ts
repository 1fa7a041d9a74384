import { escapeHtml } from '@quendal/kit/escape-html'

/** A finished piece, which later steps must not read. */
interface Piece {
  readonly html: string
  /** What stands in an attribute, where no HTML may. */
  readonly text: string
  /** What stands in an address. */
  readonly written: string
}

const PLACEHOLDER = /\uE000[BI](\d+)\uE001/g
/** A paragraph with a block alone in it. */
const LONE_BLOCK = /<p(?:\s[^<>]*)?>\s*(\uE000B\d+\uE001)\s*<\/p>/g
const IS_BLOCK = /^\uE000B\d+\uE001$/

/** `[^` where it begins no footnote. */
export const HIDDEN_NOTE_START = '\uE014'

/** Whether the text is nothing but a finished block. */
export const isBlockPlaceholder = (text: string): boolean => IS_BLOCK.test(text)

export const holdsBlock = (text: string): boolean => text.includes('\uE000B')
export const holdsInlinePiece = (text: string): boolean => text.includes('\uE000I')
export const holdsPiece = (text: string): boolean => text.includes('\uE000')

/** Where the pieces stand among the rest. Every second part is one. */
export const splitAtInlinePieces = (text: string): string[] => text.split(/(\uE000I\d+\uE001)/)

const escapedSign = (sign: string) => ({ html: escapeHtml(sign), text: sign, written: sign })

/** Keeps finished pieces while the steps of a conversion read the rest of the text. */
export class PlaceholderStore {
  readonly items: Piece[] = []
  readonly #signs = new Map<string, string>()

  /** What stands in the block's place. */
  block(html: string, text = '', written = text): string {
    return this.#keep('B', { html, text, written })
  }

  /** The same inside a line. */
  inline(html: string, text = '', written = text): string {
    return this.#keep('I', { html, text, written })
  }

  /** A single character that means nothing. Texts can hold very many, so equal ones share a piece. */
  sign(sign: string): string {
    const placeholder = this.#signs.get(sign) ?? this.#keep('I', escapedSign(sign))
    this.#signs.set(sign, placeholder)
    return placeholder
  }

  /** The text with all its pieces, and those that stand in them. */
  restore(text: string): string {
    return text
      .replaceAll(LONE_BLOCK, '$1')
      .replaceAll(PLACEHOLDER, (_, index: string) => this.restore(this.items[Number(index)]?.html ?? ''))
      .replaceAll(HIDDEN_NOTE_START, '[^')
  }

  /** The text as an attribute can hold it. */
  textOf(text: string): string {
    return text.replaceAll(PLACEHOLDER, (_, index: string) => this.items[Number(index)]?.text ?? '')
  }

  /** The text as it was written. */
  writtenOf(text: string): string {
    return text.replaceAll(PLACEHOLDER, (_, index: string) => this.items[Number(index)]?.written ?? '')
  }

  #keep(kind: 'B' | 'I', piece: Piece): string {
    return `\uE000${kind}${this.items.push(piece) - 1}\uE001`
  }
}
