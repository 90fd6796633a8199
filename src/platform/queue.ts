/** Returns a function that runs work one after the other: each starts when the one before has ended or failed. */
export function queue() {
  let last: Promise<unknown> = Promise.resolve();
  return <Result>(work: () => Promise<Result>): Promise<Result> => {
    const result = last.then(work);
    // Not `catch`: that would keep the last result, such as a film, in memory.
    last = result.then(
      () => undefined,
      () => undefined,
    );
    return result;
  };
}
