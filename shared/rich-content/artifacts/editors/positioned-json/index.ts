// JSON whose values can be changed one by one, while everything between them stays byte for byte.
export { type RewrittenObject, type RewrittenText, rewriteObjects, rewriteTexts } from './lists'
export { editJsonMember, editJsonMembers, type JsonChange, textChange } from './members'
export {
  exactJsonMember,
  findJsonMember,
  type JsonArray,
  type JsonMember,
  type JsonNode,
  type JsonObject,
  type JsonScalar,
  parsePositionedJson,
} from './nodes'
export { itemSeparatorOf, keySeparatorOf } from './separators'
export { applySplices, applySplicesWithin, type Splice } from './splices'
export { jsonTextOf, numberJson, sameCellValue, shownMember, textMember, writtenText } from './values'
