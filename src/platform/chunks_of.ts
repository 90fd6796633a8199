/**
 * The parts of a response's body, as they arrive. Older web views can't iterate over a stream itself. Leaving the loop
 * ends the transfer.
 */
export async function* chunksOf(body: ReadableStream<Uint8Array> | null) {
  const reader = body?.getReader();
  try {
    for (let chunk = await reader?.read(); chunk?.value; chunk = await reader?.read()) yield chunk.value;
  } finally {
    reader?.cancel().catch(() => undefined);
  }
}
