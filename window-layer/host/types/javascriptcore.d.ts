declare namespace JavaScriptCore {
  interface Value {
    to_string(): string
  }
}

export default JavaScriptCore
