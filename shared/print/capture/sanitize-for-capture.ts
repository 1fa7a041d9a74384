import DOMPurify from 'dompurify'

/** The parts of the HTML that only draw. Nothing in them runs, or changes the page around. */
export const sanitizeForCapture = (html: string): DocumentFragment =>
  DOMPurify.sanitize(html, {
    RETURN_DOM_FRAGMENT: true,
    // They carry the source of a typeset formula. Without them it would stand there as text.
    ADD_TAGS: ['semantics', 'annotation'],
    ADD_ATTR: ['encoding'],
    FORBID_TAGS: ['style'],
  }) ?? new DocumentFragment()
