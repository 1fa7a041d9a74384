const ENTITIES: Readonly<Record<string, string>> = { '&': 'amp', '<': 'lt', '>': 'gt', '"': 'quot', "'": '#39' }

/** Text for an element or a quoted attribute, of HTML and XML alike. What is no text gives none. */
export const escapeHtml = (text: unknown): string =>
  typeof text === 'string' ? text.replace(/[&<>"']/g, (sign) => `&${ENTITIES[sign]};`) : ''
