import type { PluginAPI, PluginObject } from '@babel/core'
import { lastNameOf } from './guard-addresses'

/** Stored code has a function of this name in its scope, and asks it for each element whose markup it writes. */
export const MARKUP_GUARD = 'elementWithSafeMarkup'

const OF_ELEMENTS = ['innerHTML', 'outerHTML', 'insertAdjacentHTML', 'setHTMLUnsafe']
const OF_PAGES = ['write', 'writeln', 'createContextualFragment']
/** A file can be a page, which the code shows in a frame. */
const OF_FILES = ['createObjectURL', 'revokeObjectURL']
const WRITES_MARKUP = [...OF_ELEMENTS, ...OF_PAGES, ...OF_FILES]

/** `ref.current.innerHTML = order.note` is cleaned like the markup that React is given. */
export function guardMarkup({ types: t }: PluginAPI): PluginObject {
  return {
    name: 'code-runtime-guard-markup',
    visitor: {
      'MemberExpression|OptionalMemberExpression'({ node }) {
        if (!t.isMemberExpression(node) && !t.isOptionalMemberExpression(node)) return
        if (!WRITES_MARKUP.includes(lastNameOf(node) ?? '') || t.isSuper(node.object)) return
        node.object = t.callExpression(t.identifier(MARKUP_GUARD), [node.object])
        // `list?.first.innerHTML` still answers nothing without a list.
        if (t.isOptionalMemberExpression(node)) node.optional = true
      },
    },
  }
}
