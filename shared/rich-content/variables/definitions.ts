// A prompt can declare its variables, with a label and a type for each, and can offer to change them. No view does yet,
// so every token is judged by its name alone.

/** The variables of the prompt around; null outside of any. */
export const useVariableDefinitions = (): null => null

/** What can be done with them; null outside of any prompt. */
export const useVariableActions = (): null => null
