/**
 * Whether a person has made the press, and no script. Apps that an organization has written in code run in the page itself, and
 * could say yes to what the person is asked about them.
 */
export const isByPerson = ({ isTrusted }: Pick<Event, 'isTrusted'>): boolean => isTrusted
