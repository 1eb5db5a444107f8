export function readDataUrl(content: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
}

export const base64Of = (dataUrl: string) => dataUrl.slice(dataUrl.lastIndexOf(',') + 1);

/** The file gets the MIME type that the data URL names. */
export function fileFromDataUrl(dataUrl: string, name: string): File {
  const bytes = Uint8Array.from(atob(base64Of(dataUrl)), (letter) => letter.charCodeAt(0));
  return new File([bytes], name, { type: /^data:([^;,]*)/.exec(dataUrl)?.[1] });
}
