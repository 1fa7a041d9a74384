/** What a text can be written as, in the order in which people are offered it. */
export const DOCUMENT_FORMATS = [
  { format: 'pdf', label: 'PDF', extension: 'pdf', mime: 'application/pdf' },
  {
    format: 'docx',
    label: 'Word (.docx)',
    extension: 'docx',
    mime: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  },
  { format: 'epub', label: 'EPUB', extension: 'epub', mime: 'application/epub+zip' },
  { format: 'html', label: 'Web page (.html)', extension: 'html', mime: 'text/html' },
  { format: 'markdown', label: 'Markdown', extension: 'md', mime: 'text/markdown' },
] as const

export type DocumentFormat = (typeof DOCUMENT_FORMATS)[number]['format']
