// Colours for a table's rows and cells: by a field's value, by rules, or painted one by one. Nothing here draws.
export { type ColourOfValue, cellColour, colourRuleTimeZone, matchesRule, rowColour, type StyledRow } from './colours'
export {
  isEmptyTableStyle,
  normaliseTableStyle,
  resolveTableStyle,
  STYLE_RULE_OPS,
  type StyleRule,
  type StyleRuleOp,
  styleFromDecorations,
  type TableDecorations,
  type TableStyle,
} from './table-style'
export { STYLE_COLOURS, type StyleColour, TABLE_STYLE_TINTS } from './tints'
