// Checks, compiles and runs the pages and components that organizations store, and draws what they return.
// Company pages and rich content use it, one module at a time.
export {}
