/** For a control inside a row or card that answers to presses as well: that one must not hear this event. */
export const stopPropagation = (event: Pick<Event, 'stopPropagation'>): void => event.stopPropagation()
