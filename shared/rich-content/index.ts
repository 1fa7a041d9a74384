// Draws what people and models write: prose, code, tables and values of a known kind, each with a view of its own.
// Pages that show an answer or a stored text use it, one module at a time.
export {}
