/** A paragraph of only this is drawn as a thick rule. */
export const THICK_RULE_MARK = '\ue000THICK_HR\ue000'
