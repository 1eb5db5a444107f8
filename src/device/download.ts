const KEPT_MS = 40_000;

/** Has the browser save the file under its own name. */
export function download(file: File): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  document.body.append(link);
  link.click();
  link.remove();
  // Safari reads the file only after the click, and a large one takes a while.
  setTimeout(() => URL.revokeObjectURL(link.href), KEPT_MS);
}
