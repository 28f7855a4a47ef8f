import { render } from "preact";

render(<h1>Vennmoor</h1>, document.getElementById("app")!);
