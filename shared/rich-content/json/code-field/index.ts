// A field for code: one document, as high as its lines. Whoever draws it loads the editor.
export { CodeField, type CodeFieldHandle, type CodeFieldProps } from './code-field'
export type { CodeLanguage } from './languages'
