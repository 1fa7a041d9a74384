/*
 * Gives a CodeMirror editor its appearance as one extension: a theme for the frame, gutter,
 * tooltips and search panel, token colours, and wording for the search controls. Colours are
 * mostly CSS variables, which the browser resolves, so a change of palette reaches an open editor
 * without a new state. Strings, literals and keys take their colours from the JSON viewer, so both
 * show a value alike.
 */
import { HighlightStyle, syntaxHighlighting } from '@codemirror/language'
import { EditorState, type Extension } from '@codemirror/state'
import { EditorView } from '@codemirror/view'
import { tags } from '@lezer/highlight'
import { JSON_TOKEN_COLORS } from '../viewer/colours'

/**
 * Used by the theme for the placeholder and gutter, and by the highlighting for comments and
 * quotes, so these four stay in step.
 */
const MUTED = 'hsl(var(--muted-foreground))'

/**
 * CodeMirror scopes these selectors to a generated class, in which "&" is the editor's outer
 * element; that is why "&.cm-focused" has no space. The search panel keeps 2rem free at its right
 * for the close button, which takes 1.75rem: 1.5rem of width and 0.25rem of inset. A bracket
 * without a partner is made transparent on purpose, to override the colour that bracket matching
 * brings along.
 */
const theme = EditorView.theme({
  '&': { backgroundColor: 'transparent', color: 'hsl(var(--foreground))', fontSize: '0.8125rem' },
  '&.cm-focused': { outline: 'none' },
  '.cm-scroller': { fontFamily: 'inherit', lineHeight: '1.55' },
  '.cm-content': { caretColor: 'hsl(var(--foreground))', padding: '0.5rem 0' },
  '.cm-line': { padding: '0 0.75rem' },
  '.cm-line ::selection, .cm-line::selection': { backgroundColor: 'hsl(var(--primary) / 0.18)' },
  '.cm-activeLine': { backgroundColor: 'hsl(var(--fill-secondary))' },
  '&.cm-focused .cm-matchingBracket': { backgroundColor: 'hsl(var(--primary) / 0.18)' },
  '&.cm-focused .cm-nonmatchingBracket': { backgroundColor: 'transparent' },
  '.cm-placeholder': { color: MUTED, fontStyle: 'normal' },
  '.cm-tooltip': {
    backgroundColor: 'hsl(var(--popover))',
    color: 'hsl(var(--popover-foreground))',
    border: '1px solid hsl(var(--border))',
  },
  '.cm-tooltip-autocomplete > ul > li[aria-selected]': {
    backgroundColor: 'hsl(var(--accent))',
    color: 'hsl(var(--foreground))',
  },
  '.cm-gutters': { backgroundColor: 'hsl(var(--background))', color: MUTED, border: 'none' },
  '.cm-lineNumbers .cm-gutterElement': { minWidth: '2.5rem', fontVariantNumeric: 'tabular-nums' },
  '.cm-mistake': { textDecoration: 'underline wavy hsl(var(--red))', textUnderlineOffset: '3px' },
  '.cm-panels': {
    backgroundColor: 'hsl(var(--card))',
    color: 'hsl(var(--foreground))',
    borderColor: 'hsl(var(--border))',
    zIndex: '1',
  },
  // Menus have a class of the same name, so that whatever they set stands here too.
  '.cm-panel.cm-search': {
    display: 'flex',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: '0.25rem 0.375rem',
    margin: '0',
    borderBottom: '0',
    padding: '0.25rem 2rem 0.25rem 0.5rem',
    fontFamily: 'var(--font-sans, sans-serif)',
  },
  '.cm-panel.cm-search :is(input, button, label)': { margin: '0', fontSize: '0.75rem' },
  '.cm-panel.cm-search .cm-textfield': { flex: '1 1 9rem', minWidth: '0', maxWidth: '16rem', height: '1.5rem' },
  '.cm-panel.cm-search label': { display: 'flex', alignItems: 'center', gap: '0.25rem' },
  '.cm-panel.cm-search [type=checkbox]': {
    appearance: 'auto',
    flex: 'none',
    width: '0.8125rem',
    height: '0.8125rem',
    accentColor: 'hsl(var(--primary))',
  },
  '.cm-panel.cm-search [name=close]': {
    top: '0.25rem',
    insetInlineEnd: '0.25rem',
    width: '1.5rem',
    height: '1.5rem',
    fontSize: '1rem',
  },
  '.cm-textfield': {
    backgroundColor: 'hsl(var(--background))',
    border: '1px solid hsl(var(--border))',
    borderRadius: '0.25rem',
  },
  '.cm-button': {
    backgroundColor: 'hsl(var(--muted))',
    backgroundImage: 'none',
    border: '1px solid hsl(var(--border))',
    borderRadius: '0.25rem',
    color: 'inherit',
  },
  '.cm-searchMatch': { backgroundColor: 'hsl(var(--orange) / 0.25)' },
  '.cm-searchMatch-selected': { backgroundColor: 'hsl(var(--orange) / 0.45)' },
})

/**
 * Sizes in em build on the 0.8125rem of the theme, so a first-level heading comes to 1.6 × 0.8125
 * = 1.3rem. A tag without a rule falls back to its parent tag: a fourth-level heading finds no
 * rule for headings in general either, and stays plain.
 */
const highlighting = HighlightStyle.define([
  { tag: tags.string, color: JSON_TOKEN_COLORS.string },
  { tag: [tags.number, tags.bool, tags.null], color: JSON_TOKEN_COLORS.literal },
  { tag: [tags.propertyName, tags.attributeName], color: JSON_TOKEN_COLORS.key },
  { tag: tags.keyword, color: 'hsl(var(--primary-ink))' },
  { tag: tags.comment, color: MUTED, fontStyle: 'italic' },
  { tag: tags.tagName, color: 'light-dark(hsl(280 50% 50%), hsl(280 50% 74%))' },
  { tag: tags.heading1, fontSize: '1.6em', fontWeight: 'bold' },
  { tag: tags.heading2, fontSize: '1.35em', fontWeight: 'bold' },
  { tag: tags.heading3, fontSize: '1.15em', fontWeight: 'bold' },
  { tag: tags.strong, fontWeight: 'bold' },
  { tag: tags.emphasis, fontStyle: 'italic' },
  { tag: tags.strikethrough, textDecoration: 'line-through' },
  { tag: tags.link, color: 'hsl(var(--primary-ink))', textDecoration: 'underline' },
  { tag: tags.quote, color: MUTED },
])

/** The editor's own words for its search, as they stand in its code, and ours. */
const phrases = {
  next: 'Next',
  previous: 'Previous',
  all: 'All',
  'match case': 'Match case',
  regexp: 'Regular expression',
  'by word': 'Whole words',
  replace: 'Replace',
  'replace all': 'Replace all',
  close: 'Close',
}

/**
 * Registered without the fallback option, so this highlighting replaces any style that was added
 * as a fallback. The phrases are looked up by the exact English text that the editor asks for; a
 * key that differs in a single letter has no effect, and the built-in word shows.
 */
export const editorLook: Extension = [theme, syntaxHighlighting(highlighting), EditorState.phrases.of(phrases)]
