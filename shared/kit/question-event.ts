/**
 * Sent on the window when the page begins to ask the person something that others would like a yes to, and when it has ended.
 * Its detail says whether it asks now. The window layer then lets nothing of the page's frames lie over the question.
 */
export const QUESTION_EVENT = 'orvek-question'
