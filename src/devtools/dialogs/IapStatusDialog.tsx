/*
 * Compares the products that content offers for sale with those the store has loaded, for the
 * platform the game runs on. On each render `readRows` joins the templates tagged "IAP" with the
 * store's products, the dialog counts them, and `ProductStatus` shows one section per row.
 * `LastAttempt` stands apart and shows the record of the latest purchase. Content and the store
 * service may not be provided yet, so both are checked before they are used.
 */
import { isProvided, services } from "../../core/services";
import { formatPrice } from "../../monetization/purchases/iapManager";
import { getLastIapAttempt } from "../../monetization/purchases/lastIapAttempt";
import { device } from "../../platform/device";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { Buttons, Fact, Facts, Section, type ToolProps, useRefresh } from "../kit";

/** Whether the store sells what the catalogue offers, and how far the last purchase got. */
export function IapStatusDialog({ open }: ToolProps) {
  // The figures are read from the services while rendering, so rendering again is all it takes to
  // bring them up to date.
  const refresh = useRefresh();
  const rows = readRows();
  const loaded = rows.filter(({ product }) => product).length;
  // Counts every row without a product, including those that have no binding for this platform and
  // so cannot load. With 5 rows and 3 products it is 2, even if one of the two reads "no binding"
  // below.
  const missing = rows.length - loaded;
  // The order matters: `services.iap` is touched only once it is known to be provided.
  const hasLoaded = isProvided("iap") && services.iap.hasCompletedLoading;
  return (
    <Dialog open={open} title="IAP Status">
      <Facts>
        <Fact label="Platform:">{device.platform}</Fact>
        <Fact label="hasCompletedLoading:" tone={hasLoaded ? "good" : "bad"}>
          {String(hasLoaded)}
        </Fact>
        <Fact label="Templates tagged IAP:">{rows.length}</Fact>
        <Fact label="Loaded:" tone="good">
          {loaded}
        </Fact>
        <Fact label="Missing:" tone={missing > 0 ? "bad" : "faint"}>
          {missing}
        </Fact>
      </Facts>
      <Buttons>
        <Button size="small" onClick={refresh}>
          ↻ Refresh
        </Button>
      </Buttons>
      <Section title="Last Purchase Attempt">
        <LastAttempt />
      </Section>
      {rows.length === 0 && <p>No templates tagged "IAP" found.</p>}
      {rows.map((row) => (
        <ProductStatus key={row.name} {...row} />
      ))}
    </Dialog>
  );
}

function LastAttempt() {
  const attempt = getLastIapAttempt();
  // Nothing has been bought or tried yet, so there are no fields to show.
  if (!attempt) return <p>No purchase attempt recorded this session.</p>;
  const { verifySuccessful, verifyErrorCode, serverStatus, serverErrorCode, granted, grantEtid } = attempt;
  return (
    <Facts>
      <Fact label="When:">{attempt.at}</Fact>
      <Fact label="Product:">{attempt.product}</Fact>
      <Fact label="Outcome:" tone={granted ? "good" : "bad"}>
        {attempt.outcome}
      </Fact>
      <Fact label="Receipt len:">{attempt.receiptLen}</Fact>
      <Fact label="Tx ID:">{attempt.txId || "—"}</Fact>
      <Fact label="Verify:">{`successful=${verifySuccessful} errorCode=${verifyErrorCode}`}</Fact>
      <Fact label="Server:">{`status=${serverStatus} ErrorCode=${serverErrorCode}`}</Fact>
      <Fact label="Granted:">{`${granted} (etid=${grantEtid})`}</Fact>
      {attempt.serverPayload && <Fact label="Payload:">{attempt.serverPayload}</Fact>}
    </Facts>
  );
}

/** Under which name content keeps the ids of the device's store, and what stands before them there. */
function readStore(): { key: string; bundle: string } {
  const { iosBundleName, androidBundleName } = services.gameConstants;
  const stores = {
    ios: { key: "IPhonePlayer", bundle: iosBundleName },
    android: { key: "Android", bundle: androidBundleName },
    web: { key: "", bundle: "" },
  };
  // `device.platform` picks the entry directly, so a new platform needs one here too.
  return stores[device.platform];
}

/**
 * Derived from what `readRows` returns, so a field added there reaches `ProductStatus` without a
 * second declaration.
 */
type Row = ReturnType<typeof readRows>[number];

function readRows() {
  // Without content the dialog shows zero templates and the notice that none were found.
  if (!isProvided("content")) return [];
  return services.content
    .getTemplatesByTag("IAP")
    .flatMap(({ entityTemplateId: name, components: { iap } }) => {
      // A template can carry the tag without the component. The empty list makes `flatMap` drop
      // it, so it is not counted either.
      if (!iap) return [];
      // Undefined both when the store service is not there yet and when it does not know the
      // product; the rows look the same in either case.
      const product = isProvided("iap") ? services.iap.getProduct(name) : undefined;
      return [{ name, product, binding: iap.nativeBindings[readStore().key], msrpPennies: iap.msrpPennies }];
    })
    .sort((one, other) => one.name.localeCompare(other.name));
}

/**
 * The status has three cases: loaded if there is a product, missing if content binds one that the
 * store did not deliver, and faint if there is no binding to load. The expected id joins bundle
 * and binding with a dot, so "com.example" and "gems" give "com.example.gems"; the filter keeps a
 * blank bundle from leaving a dot in front. A price of 0 shows as a dash, just like an absent one.
 */
function ProductStatus({ name, product, binding, msrpPennies }: Row) {
  const { key, bundle } = readStore();
  return (
    <Section title={name}>
      <Facts>
        {product && (
          <Fact label="Status:" tone="good">
            {"✓ loaded"}
          </Fact>
        )}
        {!product && binding && (
          <Fact label="Status:" tone="bad">
            {"✗ missing"}
          </Fact>
        )}
        {!product && !binding && (
          <Fact label="Status:" tone="faint">{`no ${key || device.platform} binding`}</Fact>
        )}
        <Fact label="MSRP:">{msrpPennies ? formatPrice(msrpPennies) : "—"}</Fact>
        <Fact label={`Binding (${key || "?"}):`}>{binding || "—"}</Fact>
        <Fact label="Expected native ID:">{binding ? [bundle, binding].filter(Boolean).join(".") : "—"}</Fact>
        {product && (
          <>
            <Fact label="Registered native ID:">{product.nativeProductId || "—"}</Fact>
            <Fact label="localizedPrice:">{product.localizedPrice || "—"}</Fact>
          </>
        )}
      </Facts>
    </Section>
  );
}
