/** Runs tasks one after another, in the order in which they were given. A failure is only its own caller's. */
export function createTaskQueue(): <R>(task: () => Promise<R>) => Promise<R> {
  let last: Promise<unknown> = Promise.resolve();
  return (task) => {
    const result = last.then(task);
    last = result.catch(() => {});
    return result;
  };
}
