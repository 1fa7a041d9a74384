import type { PluginAPI, PluginObject, types } from '@babel/core'

/** Stored code has a function of this name in its scope, and passes each address through it that leads somewhere. */
export const ADDRESS_GUARD = 'addressWithoutScript'

/** `href` of `location.href`, of `location['href']` and of nothing else. */
export function lastNameOf(node: types.Node | null): string | undefined {
  if (node?.type !== 'MemberExpression' && node?.type !== 'OptionalMemberExpression') return undefined
  const { property, computed } = node
  if (property.type === 'StringLiteral') return property.value
  return property.type === 'Identifier' && !computed ? property.name : undefined
}

const isLocation = (node: types.Node | null) =>
  lastNameOf(node) === 'location' || (node?.type === 'Identifier' && node.name === 'location')

const leadsByCall = (callee: types.Node) =>
  ['assign', 'replace'].includes(lastNameOf(callee) ?? '') && 'object' in callee && isLocation(callee.object)

/**
 * `location.href = order.website` would run a script in the page, beside the person's sign-in, if somebody had written one into
 * that order. React itself sees to links.
 */
export function guardAddresses({ types: t }: PluginAPI): PluginObject {
  const guarded = (address: types.Expression) => t.callExpression(t.identifier(ADDRESS_GUARD), [address])
  return {
    name: 'code-runtime-guard-addresses',
    visitor: {
      AssignmentExpression({ node }) {
        const { left, right, operator } = node
        if (operator === '=' && (lastNameOf(left) === 'href' || isLocation(left))) node.right = guarded(right)
      },
      CallExpression({ node }) {
        const [address, ...others] = node.arguments
        if (t.isExpression(address) && leadsByCall(node.callee)) node.arguments = [guarded(address), ...others]
      },
    },
  }
}
