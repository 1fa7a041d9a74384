export {
  type DecodedDirective,
  DirectiveDecodeError,
  type DirectiveItem,
  decodeDirective,
  legacyShellUses,
} from './decode'
export { type DirectiveFence, DirectiveFenceProvider, useDirectiveFence, useInDirectiveFence } from './fence'
export {
  type DirectiveCapability,
  type DirectiveClass,
  directiveKind,
  isDirectiveKindJson,
  isDirectiveSlug,
  kindItemsValue,
  type ParsedDirectiveKind,
  parseDirectiveKind,
} from './grammar'
export {
  directiveHeading,
  type ItemFact,
  itemDescription,
  itemFacts,
  itemTitle,
  type KindLookup,
  kindFamily,
  kindNoun,
  kindTitleColumn,
  ownItemTitle,
  withKind,
} from './items'
export { normalizeVariableDefinition } from './variable-definitions'
