// The library's syntaxes, each as a step that a preset can take.

import { splitProperties } from '@quendal/rich-content/front-matter/split-front-matter'
import { defListFromMarkdown, defListHastHandlers } from 'mdast-util-definition-list'
import { directiveFromMarkdown } from 'mdast-util-directive'
import type { Extension as TreeExtension } from 'mdast-util-from-markdown'
import { gfmFromMarkdown } from 'mdast-util-gfm'
import { mathFromMarkdown } from 'mdast-util-math'
import { defList } from 'micromark-extension-definition-list'
import { directive } from 'micromark-extension-directive'
import { gfm } from 'micromark-extension-gfm'
import { math } from 'micromark-extension-math'
import type { Code, Construct, Effects, Extension, State, TokenizeContext } from 'micromark-util-types'
import type { Processor } from 'unified'
import { type MarkdownNode, placeOf } from './markdown-tree'
import { MATH_MARKDOWN_OPTIONS } from './math-notation/math-options'
import { withAddressEnds } from './syntax/address-ends'
import { wordedEmphasis } from './syntax/emphasis'
import { escapeMarks } from './syntax/escape-marks'
import { TEXT_DIRECTIVE_NAMES } from './syntax/text-directive-names'

export const definitionListHandlers = defListHastHandlers

export function addSyntaxExtension(
  processor: Processor,
  syntax: Extension,
  ...trees: readonly (TreeExtension | TreeExtension[])[]
): void {
  const data = processor.data()
  data.micromarkExtensions ??= []
  data.micromarkExtensions.push(syntax)
  data.fromMarkdownExtensions ??= []
  data.fromMarkdownExtensions.push(...trees)
}

export function gfmSyntax(this: Processor, options: { readonly singleTilde: boolean }): void {
  addSyntaxExtension(this, withAddressEnds(gfm(options)), gfmFromMarkdown())
  addSyntaxExtension(this, wordedEmphasis)
}

type Constructs = Construct | readonly Construct[] | undefined

/** A name by which a construct can be switched off. */
function named(constructs: Constructs, names: readonly string[]): Construct[] {
  return [constructs ?? []].flat().map((construct, index) => ({ ...construct, name: names[index] ?? names[0] }))
}

/**
 * Properties on top of a text. The library's own extension isn't used: where a text merely begins with a rule, it takes all
 * lists and quotes below for paragraphs.
 */
export function frontMatterSyntax(this: Processor): void {
  const parse = this.parser
  if (!parse) throw new Error('Front matter is a step behind the parser.')
  this.parser = (text, file) => {
    const block = splitProperties(text)
    if (!block) return parse(text, file)
    const { raw, body, format, inner } = block
    // In place of the block stand blank lines, so that all places below it hold.
    const tree = parse(raw.replace(/[^\r\n]/g, ' ') + body, file) as MarkdownNode
    tree.children?.unshift({ type: format, value: inner, position: placeOf(raw) })
    return tree
  }
}

export function mathSyntax(this: Processor): void {
  addSyntaxExtension(this, math(MATH_MARKDOWN_OPTIONS), mathFromMarkdown())
}

export function definitionListSyntax(this: Processor): void {
  addSyntaxExtension(this, defList, defListFromMarkdown)
}

export function escapeMarksSyntax(this: Processor): void {
  addSyntaxExtension(this, {}, escapeMarks)
}

const COLON = 58
const OPENING_BRACKET = 91

/** Goes on only where one of our directives stands with its brackets. */
const isTextDirective: Construct = {
  partial: true,
  tokenize(effects, ok, nok) {
    let name = ''
    return function start(code) {
      effects.enter('data')
      effects.consume(code)
      return readName
    }
    function readName(code: Code): State | undefined {
      if (code === OPENING_BRACKET && TEXT_DIRECTIVE_NAMES.has(name.toLowerCase())) {
        effects.exit('data')
        return ok(code)
      }
      if (code === null || code < 0 || name.length > 4) return nok(code)
      name += String.fromCharCode(code)
      effects.consume(code)
      return readName
    }
  },
}

/**
 * `:name[label]` for our own names alone. To the library each `:name` is a directive, so that `@fig:sales`, `{#sec:intro}`
 * and `[[a:b]]` would come in pieces.
 */
function ownTextDirective(construct: Construct): Construct {
  return {
    ...construct,
    tokenize(this: TokenizeContext, effects: Effects, ok: State, nok: State) {
      return effects.check(isTextDirective, construct.tokenize.call(this, effects, ok, nok), nok)
    },
  }
}

export function directiveSyntax(this: Processor): void {
  const { text = {}, flow = {} } = directive()
  const [textDirective] = named(text[COLON], ['directiveText'])
  if (!textDirective) throw new Error('The directive syntax has no text directives any more.')
  addSyntaxExtension(
    this,
    {
      text: { [COLON]: ownTextDirective(textDirective) },
      flow: { [COLON]: named(flow[COLON], ['directiveContainer', 'directiveLeaf']) },
    },
    directiveFromMarkdown(),
  )
}

/** Reads a text as words in a line: no list, heading, table or any other block. */
export function inlineOnlySyntax(this: Processor): void {
  const blocks = [
    'blockQuote',
    'codeFenced',
    'codeIndented',
    'definition',
    'headingAtx',
    'htmlFlow',
    'list',
    'setextUnderline',
    'thematicBreak',
    'gfmFootnoteDefinition',
    'mathFlow',
    'directiveContainer',
    'directiveLeaf',
    'table',
  ]
  addSyntaxExtension(this, { disable: { null: blocks } })
}
