/** Warns that the screen no longer shows the latest data. Otherwise its running clock would hide this. */
export function ConnectionNotice({ since }: { since?: number }) {
  return (
    <div className="connection-notice" role="status">
      Reconnecting…{since !== undefined && ` Last update ${new Date(since).toTimeString().slice(0, 5)}`}
    </div>
  );
}
