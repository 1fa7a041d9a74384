// Stands in for libraries that others would load for functions which nobody calls.
export default undefined
