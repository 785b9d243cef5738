/**
 * Writes a byte count in КБ, at least 1, or in МБ with a decimal comma.
 */
const KILOBYTE = 1024;
const MEGABYTE = 1024 * KILOBYTE;

export function formatFileSize(bytes: number): string {
  if (bytes < MEGABYTE) return `${Math.max(1, Math.round(bytes / KILOBYTE))} КБ`;
  return `${(bytes / MEGABYTE).toFixed(1).replace('.', ',')} МБ`;
}
