/** Tells that what the screen shows is no longer the latest: its clock goes on ticking all the same. */
export function ConnectionNotice({ since }: { since?: number }) {
  return (
    <div className="connection-notice" role="status">
      Reconnecting…{since !== undefined && ` Last update ${new Date(since).toTimeString().slice(0, 5)}`}
    </div>
  );
}
