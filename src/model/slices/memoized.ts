interface Memory<R> {
  next?: WeakMap<object, Memory<R>>;
  answer?: { readonly value: R };
}

/**
 * Computes once per version of the given slices and remembers the answer by their identity.
 * The answer is forgotten together with the first of them that nobody holds any more.
 */
export function memoized<A extends readonly object[], R>(compute: (...slices: A) => R): (...slices: A) => R {
  const root: Memory<R> = {};
  return (...slices) => {
    let memory = root;
    for (const slice of slices) {
      memory.next ??= new WeakMap();
      let next = memory.next.get(slice);
      if (!next) {
        next = {};
        memory.next.set(slice, next);
      }
      memory = next;
    }
    memory.answer ??= { value: compute(...slices) };
    return memory.answer.value;
  };
}
