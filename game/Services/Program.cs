/*
 * Starts the local services, prints their address and waits; without an argument the port is 0.
 */
using Services;

int port = args is [var text, ..] ? int.Parse(text) : 0;
using var services = LocalServices.Start(port);
Console.WriteLine(services.Address);
services.WaitForEnd();
