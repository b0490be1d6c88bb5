/** Without this notice, the running clock would suggest that everything works. */
export function ConnectionNotice({ since }: { since?: number }) {
  return (
    <div className="connection-notice" role="status">
      Reconnecting…{since !== undefined && ` Last update ${new Date(since).toTimeString().slice(0, 5)}`}
    </div>
  );
}
